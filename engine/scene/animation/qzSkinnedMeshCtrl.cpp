/*
 * Keeps a model's pose and works it out only when needed. Setting the animation, the time or the
 * blend changes the state and clears PoseValid where the pose is affected; Update then asks the
 * skeleton for a plain or a blended pose. Listeners are called at the end of SetTime, for the
 * ticks passed since the last call.
 */
#include "engine/scene/animation/qzSkinnedMeshCtrl.h"

#include "engine/scene/node/qzNode.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzEntity.h"

namespace QZ3D
{
void qzSkinnedMeshCtrl::Bind(const qzSkeleton& skeleton)
{
    Skeleton = &skeleton;
    Camera = nullptr;
    State = {};
    Listeners->Clear();
    PoseValid = false;
    Bones.assign(skeleton.GetBoneCount(), {});
}

void qzSkinnedMeshCtrl::SetBlendEnable(bool enable)
{
    State.BlendEnable = enable;
    // Done before Blending is cleared, because ending a fade halfway changes the pose.
    PoseValid &= enable || !State.Blending;
    State.Blending &= enable;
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
    const bool isNew = animation != State.Current.Animation;
    // During a fade the new animation is not started and its number is not kept, so the switch
    // needs another call after the fade.
    State.Waiting = isNew && State.Blending;
    if (!isNew || State.Waiting)
    {
        return true;
    }
    // A fade starts only from a pose that Update has worked out and that still holds.
    const bool wasSeen = PoseValid;
    State.Blending = State.BlendEnable && State.BlendTime > 0 && wasSeen;
    State.BlendFactor = 0.0f;
    State.Previous = State.Current;
    State.Current.Animation = animation;
    State.NextEvent = 0;
    PoseValid = false;
    return true;
}

void qzSkinnedMeshCtrl::SetTime(uint32_t milliseconds)
{
    const uint32_t clock = ToTicks(milliseconds);
    const bool startedAnew = clock < State.Clock;
    // A clock that went back counts from 0: going from 4800 to 480 gives 480 ticks.
    const uint32_t elapsed = startedAnew ? clock : clock - State.Clock;
    State.Clock = clock;
    AdvanceBlend(elapsed);
    if (State.Waiting)
    {
        // The old animation runs on by the elapsed ticks, so a clock that starts anew does not
        // throw it back.
        MoveTo(State.Current, State.Current.Ticks + elapsed);
    }
    else
    {
        State.NextEvent = startedAnew ? 0 : State.NextEvent;
        State.Current.Loop = State.Loop;
        MoveTo(State.Current, clock);
    }
    if (milliseconds > 0 && GetLength(State.Current.Animation) > 0)
    {
        CallListeners();
    }
}

void qzSkinnedMeshCtrl::MoveTo(Action& action, uint32_t ticks)
{
    const uint32_t length = GetLength(action.Animation);
    // Stops one tick short of the length, which would itself wrap to the first key: 4800 ticks end
    // at 4799.
    ticks = action.Loop ? ticks : std::min(ticks, length == 0 ? 0 : length - 1);
    PoseValid &= ticks == action.Ticks || length == 0;
    action.Ticks = ticks;
}

void qzSkinnedMeshCtrl::AdvanceBlend(uint32_t ticks)
{
    if (!State.Blending || ticks == 0)
    {
        return;
    }
    PoseValid = false;
    MoveTo(State.Previous, State.Previous.Ticks + ticks);
    State.BlendFactor += float(ticks) / float(State.BlendTime);
    // The fade ends above 1, so PoseBlended gets no larger factor. With a blend time of 1200
    // ticks, 300 add 0.25.
    State.Blending = State.BlendFactor <= 1.0f;
}

// Last in a call: a listener may change everything here, and end it.
void qzSkinnedMeshCtrl::CallListeners()
{
    const uint32_t first = State.NextEvent;
    const Action now = State.Current;
    if (now.Ticks < first)
    {
        return;
    }
    // Set before the calls, as a listener may pick another animation, which resets it. After tick
    // 480 the next range begins at 481, so the same tick is not reported again.
    State.NextEvent = now.Ticks + 1;
    if (now.Loop)
    {
        return;
    }
    const auto listeners = Listeners;
    listeners->NotifyPresentUntil(
        [&](qzSkinnedMeshTimePosListener& listener)
        {
            const uint32_t tick = listener.GetTimePos();
            if (listener.GetAnimationIndex() == now.Animation && first <= tick && tick <= now.Ticks)
            {
                listener.OnTimePos();
            }
            return false;
        });
}

void qzSkinnedMeshCtrl::Update(qzEntity& entity)
{
    const glm::mat3 facing = FaceCamera(entity);
    if (PoseValid && facing == Facing)
    {
        return;
    }
    Facing = facing;
    if (State.Blending)
    {
        Skeleton->PoseBlended(State.Previous, State.Current, State.BlendFactor, Facing, Bones);
    }
    else
    {
        Skeleton->Pose(State.Current, Facing, Bones);
    }
    PoseValid = true;
}

glm::mat3 qzSkinnedMeshCtrl::FaceCamera(const qzEntity& entity) const
{
    qzNode* node = entity.GetAttachedNode();
    // Without billboards this stays the identity, so that a moving camera does not force a new
    // pose.
    return Skeleton->HasBillboards() && Camera && node ? Camera->GetAxesIn(node->GetWorldMatrix()) : glm::mat3(1.0f);
}
}
