#pragma once

#include "engine/scene/animation/qzSkeleton.h"
#include "engine/scene/qzModifierCtrl.h"
#include "Lib_Base/Inc/Register.h"

#include <span>
#include <vector>

namespace QZ3D
{
class qzCamera;

// Wants to know when an action that does not loop passes one of its ticks.
class qzSkinnedMeshTimePosListener
{
public:
    virtual void OnTimePos() = 0;
    virtual uint32_t GetTimePos() const = 0;
    virtual uint32_t GetAnimationIndex() const = 0;

protected:
    ~qzSkinnedMeshTimePosListener() = default;
};

// Plays the animations of one model and holds its pose. Entities that share it are posed once.
class qzSkinnedMeshCtrl final : public qzModifierCtrl
{
public:
    // The skeleton outlives the controller or its next binding.
    explicit qzSkinnedMeshCtrl(const qzSkeleton& skeleton) { Bind(skeleton); }
    // Everything starts as in a new controller, and without listeners.
    void Bind(const qzSkeleton& skeleton);

    // Whom the billboards face; null for nobody.
    void SetCamera(const qzCamera* camera) { Camera = camera; }

    // Without a loop an animation stays at its end.
    void SetLoop(bool loop) { Loop = loop; }
    // Whether a new animation takes over little by little [no, 100 ms]. Until it is done, further changes wait.
    void SetBlendEnable(bool enable) { BlendEnable = enable; }
    void SetBlendTime(float milliseconds);

    uint32_t GetIndex() const { return Animation; }
    uint32_t GetIndexCount() const { return Skeleton->GetAnimationCount(); }
    uint32_t GetTime() const { return Position; } // in ticks, as all below
    uint32_t GetLength(uint32_t animation) const { return Skeleton->GetLength(animation); }

    // Called in the order of their addition. A listener may remove itself and others or bind this controller anew, but
    // not delete it.
    void AddTimePosListener(qzSkinnedMeshTimePosListener& listener) { Listeners.Add(&listener); }
    void RemoveTimePosListener(qzSkinnedMeshTimePosListener& listener) { Listeners.Remove(&listener); }

    // The pose of the last update.
    std::span<const qzBoneMatrix> GetBones() const { return Bones; }

    qzCtrlType GetType() const override { return qzCtrlType::SkinnedMesh; }
    bool SetIndex(uint32_t animation) override;
    void SetTime(uint32_t milliseconds) override;
    void Update(qzEntity& entity) override;
};
}
