#pragma once

#include "engine/scene/animation/qzSkeleton.h"
#include "engine/scene/qzModifierCtrl.h"
#include "Lib_Base/Inc/Register.h"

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

// Plays the animations of one model and holds its pose. Entities may share it; the same pose is worked out once.
class qzSkinnedMeshCtrl final : public qzModifierCtrl
{
public:
    // The skeleton is there as long as it is bound.
    explicit qzSkinnedMeshCtrl(const qzSkeleton& skeleton) { Bind(skeleton); }
    // As if newly made, without listeners.
    void Bind(const qzSkeleton& skeleton);

    // Whom the billboards of the skeleton face; null for nobody.
    void SetCamera(const qzCamera* camera) { Camera = camera; }
    // Without it an animation stops at its end [on].
    void SetLoop(bool loop) { State.Loop = loop; }
    // Lets a new animation take over little by little [off, 100 ms]. Another one waits until that is done.
    void SetBlendEnable(bool enable);
    void SetBlendTime(uint32_t milliseconds);

    uint32_t GetIndex() const { return State.Animation; }
    uint32_t GetIndexCount() const { return Skeleton->GetAnimationCount(); }
    // In ticks.
    uint32_t GetTime() const { return State.Position; }
    uint32_t GetLength(uint32_t animation) const { return Skeleton->GetLength(animation); }

    // Called in the order of their addition. Inside its call a listener may remove itself and others, and bind this
    // controller anew, but not delete it.
    void AddTimePosListener(qzSkinnedMeshTimePosListener& listener) { Listeners.Add(&listener); }
    void RemoveTimePosListener(qzSkinnedMeshTimePosListener& listener) { Listeners.Remove(&listener); }

    // The pose of the last update; before the first one the bones are at rest.
    std::span<const qzBoneMatrix> GetBones() const { return Bones; }

    qzCtrlType GetType() const override { return qzCtrlType::SkinnedMesh; }
    // True, too, while a blend makes it wait.
    bool SetIndex(uint32_t animation) override;
    void SetTime(uint32_t milliseconds) override;
    void Update(qzEntity& entity) override;

private:
    struct Playing
    {
        bool Loop = true;
        uint32_t Animation = 0;
        uint32_t Clock = 0; // runs on where the position stops
        uint32_t Position = 0;
        uint32_t NextEvent = 0; // the first tick whose listeners have not been called

        bool BlendEnable = false;
        uint32_t BlendTime = TicksPerSecond / 10;
        bool Blending = false;
        uint32_t Previous = 0; // the animation that gives way
        float BlendFactor = 0.0f;
    };

    void AdvanceBlend(uint32_t ticks);
    void CallListeners();
    glm::mat3 FaceCamera(const qzEntity& entity) const;

    const qzSkeleton* Skeleton;
    const qzCamera* Camera;
    Playing State;
    Register<qzSkinnedMeshTimePosListener> Listeners;

    bool PoseValid;
    std::vector<qzBoneMatrix> Bones;
};
}
