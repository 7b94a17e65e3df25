/*
 * Holds back the player's own actions while the team walks together, and steers a follower behind
 * his leader. Begin and End go through Block, which puts the key on the lists of blocked actions
 * or takes it off according to the role. Walk is called again and again and decides whether he
 * stands, keeps to his way or gets a new one from SetOut.
 */
#include "logic/team/TeamFollower.h"

#include "logic/route/CRouteCalc.h"
#include "logic/skill/SkillMgr.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/object/GameObjectManager.h"

#include <glm/geometric.hpp>

namespace
{
struct Blocked
{
    GuardedAction Action;
    bool IsForLeader; // too
};
constexpr Blocked Actions[] = {
    {GuardedAction::Walk, false},       {GuardedAction::UseSkill, true}, {GuardedAction::CommandPet, true},
    {GuardedAction::PickNPC, false},    {GuardedAction::PickPet, true},  {GuardedAction::PickDrop, true},
    {GuardedAction::PickMonster, true}, {GuardedAction::UseItem, false}, {GuardedAction::OpenStall, true},
    {GuardedAction::AutoFight, true},
};
constexpr uint16_t TravelSkill = 5000;
}

void TeamFollower::Begin(bool isLeader)
{
    // An old goal may lie on another map, and without one the next Walk sets out at once if he is
    // too far off.
    Goal.reset();
    Block(isLeader ? TeamRole::Leader : TeamRole::Follower);
}

void TeamFollower::End()
{
    Block(TeamRole::None);
}

void TeamFollower::Block(TeamRole role)
{
    Role = role;
    const auto block = [this](BehaviorMutexList& list, bool isBlocked)
    { isBlocked ? list.Add(Key) : list.Remove(Key); };
    // Goes through the whole table for each role, so a follower who becomes the leader gets Walk,
    // PickNPC and UseItem back.
    for (const Blocked& blocked : Actions)
    {
        block(BehaviorMutexRegistry::Instance().GetList(blocked.Action),
              role == TeamRole::Follower || (role == TeamRole::Leader && blocked.IsForLeader));
    }
    block(SkillMgr::Instance().GetSkillBlockList(TravelSkill), role != TeamRole::None);
}

// He looks for a way every few steps, and before he has arrived: else he would stand for a moment each time.
void TeamFollower::Walk(const GameObject& leader, float distance)
{
    // Suppose distance is 2 and the leader stands 3 beyond the goal. The way is kept, as 3 is not
    // over 4, until the player is within 0.5 of the goal. The gap is then over 2.5, and he sets
    // out again.
    constexpr float stretch = 4, reserve = 0.5f;
    if (Role != TeamRole::Follower)
    {
        return;
    }
    Player& player = GetMainPlayer();
    const glm::vec2 place = player.GetGroundPosition(), ahead = leader.GetGroundPosition();
    const float gap = glm::distance(place, ahead);
    if (gap <= distance && !CRouteCalc::Instance().IsBlocked(place))
    {
        player.ClearMoveSteps();
        // While he stands, the goal is his own place, so he starts again only when the gap exceeds
        // distance by more than 0.5, or the leader is over 4 away.
        Goal = place;
    }
    else if (!Goal || glm::distance(*Goal, ahead) > stretch ||
             (glm::distance(*Goal, place) < reserve && gap > distance + reserve))
    {
        SetOut(ahead);
    }
}

void TeamFollower::SetOut(const glm::vec2& place)
{
    BehaviorMutexList& walks = BehaviorMutexRegistry::Instance().GetList(GuardedAction::Walk);
    walks.Remove(Key); // which keeps the player himself from walking
    ObjectWalk::Instance().WalkTo(place);
    walks.Add(Key);
    Goal = place;
}
