/*
 * Matches the bit mask in a skill's Target against the kinds that an object has for the player,
 * and works out for a reported cast which target and which place its scene gets.
 */
#include "logic/skill/SkillTargets.h"

#include "logic/object/GameObjectManager.h"
#include "logic/object/Pet.h"
#include "logic/world/PKSysLogic.h"

// What it is for the player: a sum of SkillTarget.
static uint8_t GetTargetKinds(const GameObject& object)
{
    using enum GameObjectType;
    const GameObjectType type = object.GetType();
    uint8_t kinds = PKSysLogic::Instance().IsFriendly(object) ? FriendTarget : FoeTarget;
    kinds |= type == Player ? OneselfTarget | OwnerTarget : 0;
    kinds |= type == Monster || type == Boss ? MonsterTarget : 0;
    kinds |= type == ProxyPlayer && object.GetHP() == 0 ? FallenPlayerTarget : 0;
    return kinds;
}

bool IsMeantFor(const SkillConfig& skill, const GameObject* target)
{
    return (skill.Target & AnyTarget) || (target && (skill.Target & GetTargetKinds(*target)));
}

bool IsTooLateFor(const SkillConfig& skill, const GameObject& target)
{
    // A dead friend among the other players is both FriendTarget and FallenPlayerTarget: a skill
    // with FriendTarget alone passes IsMeantFor but is too late here.
    return target.GetHP() == 0 && !(skill.Target & GetTargetKinds(target) & FallenPlayerTarget);
}

// Pets run about, in each game in another way: they count as being where their owners are.
glm::vec2 GetSkillPlace(const GameObject& object)
{
    const auto* pet = dynamic_cast<const PetObject*>(&object);
    const PlayerObject* owner = pet ? pet->GetOwner() : nullptr;
    return owner ? owner->GetGroundPosition() : object.GetGroundPosition();
}

SkillScene GetScene(const SkillCast& cast, const SkillConfig& skill, const GameObject& caster)
{
    const GameObject* target = nullptr;
    // Ids of objects that are gone are passed over. If none is found, NoObject goes into the
    // scene, and the place from the record stands unless the area is around the caster.
    for (auto id = cast.Targets.begin(); !target && id != cast.Targets.end(); ++id)
    {
        target = GameObjectManager::Instance().FindObject(*id);
    }
    glm::vec2 place = cast.Place;
    if (skill.MeetsAreaAroundUser())
    {
        place = caster.GetGroundPosition();
    }
    else if (target && !skill.MeetsArea())
    {
        place = GetSkillPlace(*target);
    }
    return {cast.Caster, target ? target->GetId() : ShowLayerEvent::NoObject, {place.x, 0, place.y}};
}
