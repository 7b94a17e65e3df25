/*
 * Finds the first reason against a use of a skill and settles the request's target and place on
 * the way. CheckPlayer may put the player himself in as the target, and CheckReach measures to
 * that target, so it belongs after CheckPlayer. CheckPet makes its own checks for the pet and ends
 * in CheckReach too. Out of reach, CheckReach can set the player walking, so it may change his
 * state and not just the request.
 */
#include "logic/skill/SkillUse.h"

#include "logic/skill/WalkCloseToAttackState.h"
#include "logic/world/control/CursorManager.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/FightRules.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/object/Pet.h"

#include <glm/geometric.hpp>

using enum SkillUse;

namespace
{
// The kinds of targets that it is for the player: a sum of SkillTarget.
uint8_t GetTargetKinds(const GameObject& object)
{
    using enum GameObjectType;
    const GameObjectType type = object.GetType();
    uint8_t kinds = IsFriendly(object) ? FriendTarget : FoeTarget;
    kinds |= type == Player ? OneselfTarget | OwnerTarget : 0;
    kinds |= type == Monster || type == Boss ? MonsterTarget : 0;
    kinds |= type == ProxyPlayer && object.GetHP() == 0 ? FallenPlayerTarget : 0;
    return kinds;
}

bool IsMeantFor(const SkillConfig& skill, const GameObject* target)
{
    return (skill.Target & AnyTarget) || (target && (skill.Target & GetTargetKinds(*target)));
}

// Only skills for the fallen reach the dead.
bool IsTooLateFor(const SkillConfig& skill, const GameObject& target)
{
    return target.GetHP() == 0 && !(skill.Target & GetTargetKinds(target) & FallenPlayerTarget);
}

// Where the area is that the player means. Nothing while his cursor is in the sky.
std::optional<glm::vec2> GetArea(const SkillConfig& skill, const SkillAim& aim)
{
    const GameObject* selected = aim.Target ? aim.Target : TargetGameObjectManager::Instance().GetTargetObject();
    if (skill.MeetsAreaAroundUser() || (aim.IsAtTarget && !selected))
    {
        return GetMainPlayer().GetGroundPosition();
    }
    if (selected)
    {
        return GetSkillPlace(*selected);
    }
    // A cursor at exactly (0, 0, 0) counts as pointing at no ground, which leaves aim.Place, empty
    // or not. A ground of (12, 3, 40) gives the area (12, 40), as height plays no part.
    const glm::vec3 ground = CursorManager::Instance().GetMouseWorldPos();
    return aim.Place || ground == glm::vec3(0.0f) ? aim.Place : glm::vec2(ground.x, ground.z);
}

// False when he cannot walk now.
bool WalkCloser(const SkillConfig& skill, const SkillRequest& request)
{
    Player& player = GetMainPlayer();
    const auto* current = dynamic_cast<const WalkCloseToAttackState*>(player.GetCurrentDeportment());
    // CheckReach takes the target out of requests for an area, so this shortcut does not hold for
    // them and they try a new approach.
    if (request.Target && current && current->IsFor(skill.Id, request.Target))
    {
        return true; // he is on that way already
    }
    SkillAim aim = {.Target = request.Target};
    if (skill.MeetsArea())
    {
        aim.Place = request.Place;
    }
    const Ref<DeportmentState> approach(new WalkCloseToAttackState(skill.Id, aim, skill.Distance));
    if (!player.MayTake(approach->GetType()) || player.GetStatusManager().CannotAct())
    {
        return false;
    }
    player.SetDeportment(approach);
    // Success is read from the state that he is in afterwards, not assumed from the call.
    return player.GetCurrentDeportment() == approach.Get();
}
}

SkillUse CheckPlayer(const SkillConfig& skill, SkillRequest& request)
{
    Player& player = GetMainPlayer();
    if (skill.UseLevel > player.GetLevel())
    {
        return LevelTooLow;
    }
    if (!IsMeantFor(skill, request.Target))
    {
        if (!(skill.Target & OneselfTarget))
        {
            return WrongTarget;
        }
        // With a hostile monster as the target, a skill for oneself or friends comes here and is
        // turned on the player.
        request.Target = &player;
    }
    // For an area the target's death does not matter, because CheckReach drops the target. Without
    // an area, a null target gets past this with AnyTarget and meets NeedsTarget there.
    if (player.GetHP() == 0 || (!skill.MeetsArea() && request.Target && IsTooLateFor(skill, *request.Target)))
    {
        return Dead;
    }
    if (player.GetMP() < skill.MP)
    {
        return NotEnoughMP;
    }
    if (player.GetSP() < skill.SP)
    {
        return NotEnoughSP;
    }
    // Asked last, so Chants means that the other conditions here hold.
    return player.GetIntonate().IsIntoning() ? Chants : Sent;
}

SkillUse CheckReach(const SkillConfig& skill, const SkillAim& aim, SkillRequest& request)
{
    constexpr float tolerance = 0.00001f;
    if (skill.MeetsArea())
    {
        const std::optional<glm::vec2> area = GetArea(skill, aim);
        if (!area)
        {
            return TooFar;
        }
        request.Target = nullptr;
        request.Place = *area;
    }
    else if (request.Target)
    {
        request.Place = GetSkillPlace(*request.Target);
    }
    else
    {
        return NeedsTarget;
    }
    // The place has to stand in the request by now, because WalkCloser takes it from there as the
    // goal for an area.
    const glm::vec2 way = request.Place - GetMainPlayer().GetGroundPosition();
    // Distance counts only with a negative Angle. With a Distance of 5, a way of (3, 4) has length
    // 5 and passes; (6, 8) has length 10 and is too far.
    if (skill.Angle >= 0 || glm::length(way) <= float(skill.Distance) + tolerance)
    {
        return Sent;
    }
    return aim.WalksCloser && WalkCloser(skill, request) ? WalksCloser : TooFar;
}

SkillUse CheckPet(const SkillConfig& skill, Pet& pet, SkillRequest& request)
{
    Player& player = GetMainPlayer();
    request.Target = request.Target ? request.Target : TargetGameObjectManager::Instance().GetTargetObject();
    if (!IsMeantFor(skill, request.Target))
    {
        if (!(skill.Target & (OneselfTarget | OwnerTarget)))
        {
            return WrongTarget;
        }
        request.Target = skill.Target & OneselfTarget ? static_cast<GameObject*>(&pet) : &player;
    }
    if (player.GetHP() == 0 || pet.GetHP() == 0 ||
        (!skill.MeetsArea() && request.Target && IsTooLateFor(skill, *request.Target)))
    {
        return Dead;
    }
    // With nobody selected, IsAtTarget puts an area where the player is, and the cursor is not
    // asked. WalksCloser stays false, so the player does not start to walk for his pet.
    return pet.GetMP() < skill.MP ? NotEnoughMP
                                  : CheckReach(skill, {.Target = request.Target, .IsAtTarget = true}, request);
}

// Pets run about, in each game in another way: they count as being where their owners are.
glm::vec2 GetSkillPlace(const GameObject& object)
{
    const auto* pet = dynamic_cast<const PetObject*>(&object);
    const PlayerObject* owner = pet ? pet->GetOwner() : nullptr;
    return owner ? owner->GetGroundPosition() : object.GetGroundPosition();
}
