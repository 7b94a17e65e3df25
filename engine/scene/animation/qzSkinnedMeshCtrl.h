#pragma once

#include "engine/scene/animation/qzSkeleton.h"
#include "engine/scene/qzModifierCtrl.h"
#include "Lib_Base/Inc/Register.h"

#include <memory>
#include <span>
#include <vector>

namespace QZ3D
{
class qzCamera;

// Wants to know when an action that does not loop passes a tick.
class qzSkinnedMeshTimePosListener : public virtual ListenerBase
{
public:
    virtual void OnTimePos() = 0;
    virtual uint32_t GetTimePos() const = 0;
    virtual uint32_t GetAnimationIndex() const = 0;

protected:
    ~qzSkinnedMeshTimePosListener() = default;
};

// Plays the animations of one model and holds its pose. The entity that it is bound to drives it; others may share the
// pose.
class qzSkinnedMeshCtrl final : public qzModifierCtrl
{
public:
    // The skeleton is there as long as it is bound.
    explicit qzSkinnedMeshCtrl(const qzSkeleton& skeleton) { Bind(skeleton); }
    ~qzSkinnedMeshCtrl() override { Listeners->Clear(); }
    // As if newly made, without listeners.
    void Bind(const qzSkeleton& skeleton);

    // Whom the billboards of the skeleton face; null for nobody.
    void SetCamera(const qzCamera* camera) { Camera = camera; }
    // Without it an animation stops at its end [on].
    void SetLoop(bool loop) { State.Loop = loop; }
    // Lets a new animation take over little by little, while the old one goes on [off, 100 ms]. Another one waits until
    // that is done.
    void SetBlendEnable(bool enable);
    void SetBlendTime(uint32_t milliseconds);

    uint32_t GetIndex() const { return State.Current.Animation; }
    uint32_t GetIndexCount() const { return Skeleton->GetAnimationCount(); }
    // In ticks.
    uint32_t GetTime() const { return State.Current.Ticks; }
    uint32_t GetLength(uint32_t animation) const { return Skeleton->GetLength(animation); }

    // Called in the order of their addition. Inside its call a listener may remove itself and others, and bind or
    // delete this controller.
    void AddTimePosListener(qzSkinnedMeshTimePosListener& listener) { Listeners->Add(&listener); }
    void RemoveTimePosListener(qzSkinnedMeshTimePosListener& listener) { Listeners->Remove(&listener); }

    // The pose of the last update; before the first one the bones are at rest.
    std::span<const qzBoneMatrix> GetBones() const { return Bones; }

    qzCtrlType GetType() const override { return qzCtrlType::SkinnedMesh; }
    // True, too, while a blend makes it wait.
    bool SetIndex(uint32_t animation) override;
    void SetTime(uint32_t milliseconds) override;
    void Update(qzEntity& entity) override;

private:
    struct Action : qzMoment
    {
        bool Loop = true;
    };
    struct Playing
    {
        bool Loop = true;
        uint32_t Clock = 0; // runs on where an action stops
        Action Current;
        uint32_t NextEvent = 0; // the first tick whose listeners have not been called

        bool BlendEnable = false;
        uint32_t BlendTime = TicksPerSecond / 10;
        bool Blending = false;
        Action Previous; // gives way
        float BlendFactor = 0.0f;
        bool Waiting = false; // loop and clock are those of an animation whose turn has not come
    };

    void MoveTo(Action& action, uint32_t ticks);
    void AdvanceBlend(uint32_t ticks);
    void CallListeners();
    glm::mat3 FaceCamera(const qzEntity& entity) const;

    const qzSkeleton* Skeleton;
    const qzCamera* Camera;
    Playing State;
    // Shared with the walk over them, in which this controller may end.
    std::shared_ptr<Register<qzSkinnedMeshTimePosListener>> Listeners =
        std::make_shared<Register<qzSkinnedMeshTimePosListener>>();

    bool PoseValid;
    glm::mat3 Facing; // of the billboards in that pose
    std::vector<qzBoneMatrix> Bones;
};
}
