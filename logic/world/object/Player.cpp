#include "logic/world/object/Player.h"

#include "core/config/FrameInfo.h"
#include "core/message/SendRecord.h"
#include "logic/route/CRouteCalc.h"
#include "logic/world/map/MapManager.h"
#include "records/ObjectRecords.h"
#include "Show/GraphicsManager.h"

#include <cmath>
#include <glm/geometric.hpp>

void Player::SetRole(const RoleRecord& role)
{
    SetName(role.Name);
    Set(ObjectProperty::Level, role.Level);
    Look = role.Look;
    Parts = role.Parts;
}

void Player::EnterMap(const WorldEntry& entry)
{
    Parts = entry.Parts;
    SetRoleId(entry.RoleId);
    SetId(entry.PlayerId);
    SetPosition(entry.Place);
}

void Player::FollowCursor(bool follows)
{
    FollowsCursor = follows;
    LineToCursor.reset();
    ClearMoveSteps();
}

void Player::StopActing()
{
    constexpr uint32_t leastOfLiving = 2;
    GetIntonate().Break();
    if (MayTake(leastOfLiving))
    {
        SetDeportment(nullptr);
    }
}

bool Player::Walk()
{
    if (MapManager::Instance().IsChangingMap())
    {
        return false; // the server already has him on the next one
    }
    if (CarriedBy)
    {
        return FollowCarrier(); // the server knows where to
    }
    const bool isWalking = FollowsCursor ? StepTowardsCursor() : PlayerObject::Walk();
    if (isWalking)
    {
        MapManager::Instance().NotifyMainPlayerStep();
        ReportPosition();
    }
    return isWalking;
}

void Player::SetCarrier(Carrier carrier)
{
    CarriedBy = std::move(carrier);
    if (HVObject* model = GetModel())
    {
        PrepareModel(*model);
        Lean(*model, {});
    }
    SetPosition(GetPosition());
}

void Player::PrepareModel(HVObject& model) const
{
    model.SetGroundSnap(!CarriedBy);
}

void Player::Lean(HVObject& model, const CarriedStep& step) const
{
    model.SetPitch(step.Pitch);
    model.SetRoll(step.Roll);
    model.SetDirection(GetDirection());
}

bool Player::FollowCarrier()
{
    const std::optional<CarriedStep> step = CarriedBy();
    if (!step)
    {
        return false;
    }
    MoveTo(step->Place, step->Facing);
    if (HVObject* model = GetModel())
    {
        Lean(*model, *step);
    }
    MapManager::Instance().NotifyMainPlayerStep();
    return true;
}

bool Player::StepTowardsCursor()
{
    // The camera goes with him once in a frame, and what lies below the cursor goes with the camera: between its steps,
    // the cursor would come nearer and nearer.
    if (!LineToCursor || CurrentFrame.Steps == 0)
    {
        const glm::vec3 ground = GraphicsManager::Instance().ScreenToWorld(CurrentFrame.CursorPos);
        const bool isSky = ground == glm::vec3(0.0f); // he goes on in the direction that he had
        LineToCursor =
            isSky ? LineToCursor.value_or(glm::vec2(0.0f)) : glm::vec2(ground.x, ground.z) - GetGroundPosition();
    }
    const float distance = glm::length(*LineToCursor);
    const glm::vec2 next = GetGroundPosition() + *LineToCursor * (GetSpeed() / distance);
    if (!(distance > GetSpeed()) || CRouteCalc::Instance().IsBlocked(next))
    {
        return false;
    }
    MoveTo(next, GetFacing(*LineToCursor));
    return true;
}

// The server follows him in every fourth step.
void Player::ReportPosition()
{
    constexpr uint32_t period = 4;
    if (++StepsSinceReport < period)
    {
        return;
    }
    StepsSinceReport = 0;
    SendRecord(WalkReport{GetGroundPosition()});
}
