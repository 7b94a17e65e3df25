/*
 * Shows what the server tells of skills. BeginSkill turns the caster, starts his chant and the
 * shared cool-downs; PlaySkill ends the chant, starts the skill's own cool-down and plays its
 * series; ShowHits writes hits and lets the dead fall. Ids are looked up anew in each step, since
 * an object may have left or died in between.
 */
#include "logic/skill/PlaySkill.h"

#include "logic/skill/SkillUse.h"
#include "logic/thing/CDConfiguration.h"
#include "logic/world/effect/FightInfoConfig.h"
#include "logic/world/effect/SkillManifestConfig.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/status/PreattackModeManager.h"
#include "Show/ShowLayerEvent.h"

namespace
{
GameObject* FindObject(uint32_t id)
{
    return GameObjectManager::Instance().FindObject(id);
}

GameObject* FindLiving(uint32_t id)
{
    GameObject* object = FindObject(id);
    return object && object->GetHP() != 0 ? object : nullptr;
}

const SkillConfig* FindSkill(const SkillTable& skills, const SkillCast& cast)
{
    // A cast at level 0 is looked up as level 1.
    return skills.FindEntry(cast.Skill, std::max<uint8_t>(cast.Level, 1));
}

// The player's cool-downs are those of his pet, too.
bool IsOwn(const GameObject& caster)
{
    return caster.GetType() == GameObjectType::Player || caster.GetType() == GameObjectType::Pet;
}

SkillScene GetScene(const SkillCast& cast, const SkillConfig& skill, const GameObject& caster)
{
    const GameObject* target = nullptr;
    // The first target that is still there counts: of 7 and 9, with 7 gone, it is 9.
    for (auto id = cast.Targets.begin(); !target && id != cast.Targets.end(); ++id)
    {
        target = FindObject(*id);
    }
    // The place of the cast holds for a skill that meets an area, or when no target is found.
    // Around the user it is his own place, and otherwise that of the target.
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

void TurnTo(GameObject& object, const glm::vec3& place)
{
    const glm::vec2 line = glm::vec2(place.x, place.z) - object.GetGroundPosition();
    // Whoever aims at the spot on which he stands keeps his direction, as a line of no length has
    // none.
    if (line != glm::vec2(0.0f))
    {
        object.ChangeDirection(GetFacing(line));
    }
}

// The hit with what the tables say of its skill.
SkillHit Judge(const SkillTable& skills, const HitRecord& hit, uint16_t skill)
{
    // Level 1 stands for all levels here, as a hit is judged by the number of its skill alone.
    // Without an entry it does not count as helpful.
    const SkillConfig* config = skills.FindEntry(skill, 1);
    return {.Target = hit.Target,
            .What = hit.What,
            .Value = hit.Value,
            .DamageType = hit.DamageType,
            .Dies = hit.Dies,
            .IsPlainAttack = skills.IsAttackSkill(skill),
            .IsHelpful = config && config->Style};
}

// Each series gets the hits that it shows.
void PlaySeries(const SkillTable& skills, const SkillCast& cast, const SkillConfig& skill, const SkillScene& scene)
{
    // The first 0 ends the list: with 12, 0, 15 only 12 is played.
    for (size_t i = 0; i < skill.ManifestIds.size() && skill.ManifestIds[i] != 0; ++i)
    {
        std::vector<SkillHit> hits;
        for (const HitRecord& hit : cast.Hits)
        {
            // A hit names its series by the position in the list, not by the id found there.
            if (hit.Manifest == i)
            {
                hits.push_back(Judge(skills, hit, cast.Skill));
            }
        }
        // A series without hits is played as well, with an empty list.
        SkillManifestConfig::Instance().Play(skill.ManifestIds[i], scene, hits);
    }
}
}

void BeginSkill(const SkillTable& skills, const SkillCast& cast)
{
    GameObject* caster = FindLiving(cast.Caster);
    const SkillConfig* skill = FindSkill(skills, cast);
    if (!caster || !skill)
    {
        return;
    }
    TurnTo(*caster, GetScene(cast, *skill, *caster).Aim);
    caster->GetIntonate().Start(skill->Intonate, skill->IntonateTime);
    if (IsOwn(*caster))
    {
        // These two start with the chant, and the skill's own only in PlaySkill, when it takes
        // effect.
        CDConfiguration::Instance().StartConfigured(skill->PublicCDType);
        CDConfiguration::Instance().StartConfigured(skill->HomogeneousCDType);
    }
}

GameObject* PlaySkill(const SkillTable& skills, const SkillCast& cast)
{
    GameObject* caster = FindLiving(cast.Caster);
    if (!caster)
    {
        return nullptr;
    }
    // Before the skill is looked up, so that the chant ends even for one that the table does not
    // have.
    caster->GetIntonate().Finish();
    const SkillConfig* skill = FindSkill(skills, cast);
    if (!skill)
    {
        return nullptr;
    }
    const SkillScene scene = GetScene(cast, *skill, *caster);
    TurnTo(*caster, scene.Aim);
    if (IsOwn(*caster))
    {
        // Each skill has its own number, counted from FirstOfSkill: skill 30 gets the one 30 above
        // it.
        CDConfiguration::Instance().StartSeconds(CDConfiguration::FirstOfSkill + cast.Skill, skill->CDTime);
    }
    PlaySeries(skills, cast, *skill, scene);
    // The same field that marks a hit as helpful in Judge keeps such a skill from beginning this
    // mode.
    if (!skill->Style)
    {
        PreattackModeManager::Instance().Begin(cast.Caster);
    }
    return caster;
}

void ShowHits(const SkillTable& skills, const HitReport& report)
{
    const uint32_t self = GetMainPlayer().GetId();
    for (const HitRecord& hit : report.Hits)
    {
        GameObject* target = FindObject(hit.Target);
        // Numbers show only for hits that the player deals or takes; deaths below count for
        // everybody.
        if (target && (report.Attacker == self || hit.Target == self))
        {
            // The attacker may be null here, while the target has been found. This comes before
            // MakeDead, so the last hit is shown on a target not yet made dead by it.
            FightInfoConfig::Instance().ShowHit(FindObject(report.Attacker), *target, Judge(skills, hit, report.Skill));
        }
        if (target && hit.Dies)
        {
            GameObjectDeadHandler::Instance().MakeDead(*target);
        }
    }
}
