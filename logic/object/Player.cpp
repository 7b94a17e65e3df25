/*
 * Moves the figure of the one who plays and tells the server about it. Walk() steps towards the
 * cursor or leaves the step to PlayerObject, and a step that was made goes on to ReportPosition().
 */
#include "logic/object/Player.h"

#include "core/config/FrameInfo.h"
#include "core/message/MessageRecord.h"
#include "core/message/NetClient.h"
#include "logic/route/CRouteCalc.h"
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
    RoleId = entry.RoleId;
    Parts = entry.Parts;
    SetId(entry.PlayerId);
    SetPosition(entry.Place);
}

bool Player::Walk()
{
    const bool isWalking = FollowsCursor ? StepTowardsCursor() : PlayerObject::Walk();
    if (isWalking)
    {
        ReportPosition();
    }
    return isWalking;
}

bool Player::StepTowardsCursor()
{
    const glm::vec3 target = GraphicsManager::Instance().ScreenToWorld(CurrentFrame.CursorPos);
    const glm::vec2 line = glm::vec2(target.x, target.z) - GetGroundPosition();
    const float distance = glm::length(line);
    const glm::vec2 next = GetGroundPosition() + line * (GetSpeed() / distance);
    // Within one step he stays, so he does not run past the cursor. The test also catches a
    // distance of 0, where next is no number, before the route is asked.
    if (!(distance > GetSpeed()) || CRouteCalc::Instance().IsBlocked(next))
    {
        return false;
    }
    MoveTo({next.x, 0.0f, next.y}, GetFacing(line));
    return true;
}

// The server follows him in every fourth step.
void Player::ReportPosition()
{
    constexpr uint32_t period = 4;
    // Steps 1 to 3 are only counted; the fourth sends x and z and starts over.
    if (++StepsSinceReport < period)
    {
        return;
    }
    StepsSinceReport = 0;
    MessageRecord report(15005);
    report.WriteZeros(4);
    report.Write(GetPosition().x);
    report.Write(GetPosition().z);
    NetClient::Instance().Send(report.Finish());
}
