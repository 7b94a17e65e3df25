#include "engine/scene/animation/qzSkinnedMeshCtrl.h"

#include "engine/scene/node/qzNode.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzEntity.h"

#include <glm/matrix.hpp>

namespace QZ3D
{
void qzSkinnedMeshCtrl::Bind(const qzSkeleton& skeleton)
{
    Skeleton = &skeleton;
    Camera = nullptr;
    State = {};
    Listeners.Clear();
    PoseValid = false;
    Bones.assign(skeleton.GetBoneCount(), {});
}

void qzSkinnedMeshCtrl::SetBlendEnable(bool enable)
{
    State.BlendEnable = enable;
    State.Blending &= enable;
    PoseValid = false;
}

void qzSkinnedMeshCtrl::SetBlendTime(uint32_t milliseconds)
{
    State.BlendTime = ToTicks(milliseconds);
}

bool qzSkinnedMeshCtrl::SetIndex(uint32_t animation)
{
    if (animation >= GetIndexCount())
    {
        return false;
    }
    if (State.Blending || animation == State.Animation)
    {
        return true;
    }
    State.Blending = State.BlendEnable && State.BlendTime > 0;
    State.BlendFactor = 0.0f;
    State.Previous = State.Animation;
    State.Animation = animation;
    State.NextEvent = 0;
    PoseValid = false;
    return true;
}

void qzSkinnedMeshCtrl::SetTime(uint32_t milliseconds)
{
    uint32_t clock = ToTicks(milliseconds);
    bool startedAnew = clock < State.Clock;
    AdvanceBlend(startedAnew ? clock : clock - State.Clock);
    State.Clock = clock;
    State.NextEvent = startedAnew ? 0 : State.NextEvent;

    uint32_t length = GetLength(State.Animation);
    uint32_t end = length == 0 ? 0 : length - 1;
    uint32_t position = State.Loop ? clock : std::min(clock, end);
    PoseValid &= position == State.Position;
    State.Position = position;
    if (milliseconds > 0 && length > 0)
    {
        CallListeners();
    }
}

void qzSkinnedMeshCtrl::AdvanceBlend(uint32_t ticks)
{
    if (!State.Blending || ticks == 0)
    {
        return;
    }
    PoseValid = false;
    State.BlendFactor += float(ticks) / float(State.BlendTime);
    State.Blending = State.BlendFactor <= 1.0f;
}

// Last in a call: a listener may change everything here.
void qzSkinnedMeshCtrl::CallListeners()
{
    uint32_t first = State.NextEvent, last = State.Position, animation = State.Animation;
    if (last < first)
    {
        return;
    }
    State.NextEvent = last + 1;
    if (State.Loop)
    {
        return;
    }
    Listeners.NotifyPresentUntil(
        [&](qzSkinnedMeshTimePosListener& listener)
        {
            uint32_t tick = listener.GetTimePos();
            if (listener.GetAnimationIndex() == animation && first <= tick && tick <= last)
            {
                listener.OnTimePos();
            }
            return false;
        });
}

void qzSkinnedMeshCtrl::Update(qzEntity& entity)
{
    if (PoseValid && !Skeleton->HasBillboards())
    {
        return;
    }
    glm::mat3 facing = FaceCamera(entity);
    if (State.Blending)
    {
        Skeleton->PoseBlended(State.Previous, State.Animation, State.BlendFactor, State.Position, facing, Bones);
    }
    else
    {
        Skeleton->Pose(State.Animation, State.Position, facing, Bones);
    }
    PoseValid = true;
}

// The rotation that takes back those of node and camera.
glm::mat3 qzSkinnedMeshCtrl::FaceCamera(const qzEntity& entity) const
{
    if (!Skeleton->HasBillboards() || !Camera || !entity.GetAttachedNode())
    {
        return glm::mat3(1.0f);
    }
    glm::mat3 seen(Multiply(entity.GetAttachedNode()->GetWorldMatrix(), Camera->GetViewMatrix()));
    for (int axis = 0; axis < 3; ++axis)
    {
        seen[axis] = Normalize(seen[axis]);
    }
    return glm::transpose(seen);
}
}
