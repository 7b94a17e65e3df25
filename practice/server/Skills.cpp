/*
 * Joins the skill tables with the manifest of skill series, so that a skill at one level also
 * carries its status, its power at once and the moment when its effect shows. The constructor
 * reads the tables and works out a landing for each series; Get and GetFirst then only look things
 * up.
 */
#include "practice/server/Skills.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/effect/SkillSeries.h"
#include "practice/server/Figures.h"
#include "practice/server/Tables.h"

namespace
{
uint16_t GetStatus(uint16_t skill)
{
    using namespace PracticeStatus;
    static const std::map<uint16_t, uint16_t> statuses = {
        {103, Frozen}, {104, Shield}, {105, Poison}, {106, WolfShape}};
    const uint16_t* status = FindMapValue(statuses, skill);
    return status ? *status : 0;
}

// When the first of its steps begins that shows what it does, as long as all goes well.
PracticeLanding FindLanding(const SkillSeries& series)
{
    using enum SkillStep::Kind;
    PracticeLanding landing;
    uint32_t begin = 0; // of the group
    for (const SkillGroup& group : series)
    {
        for (const SkillStep& step : group.Steps)
        {
            if (step.What == Hit || step.What == Damage)
            {
                landing.Time = begin + step.Delay;
                return landing;
            }
        }
        const auto last = std::ranges::find(group.Steps, true, &SkillStep::EndsGroup);
        if (last != group.Steps.end())
        {
            // A group begins when the ending step of the one before has run its delay. If the
            // first group ends after 300 and the second hits after 100, the landing is at 400.
            begin += last->Delay;
            landing.IsFlight = last->What == Effect && EffectKind(last->EffectKinds[0]) == EffectKind::Fly;
        }
    }
    // No step hits or damages, so the defaults hold, and a flight noted on the way is dropped.
    return {};
}
}

PracticeSkills::PracticeSkills()
{
    for (const char* table : {"Skill/Skill.xml", "Skill/MonsterSkill.xml", "Pet/PetAttackSkill.xml"})
    {
        Skills.LoadSkills(ReadPracticeTable(table));
    }
    for (const auto& [id, series] : ReadSkillSeries(ReadPracticeTable("Skill/SkillManifest.xml")))
    {
        Landings[id] = FindLanding(series);
    }
}

std::optional<PracticeSkill> PracticeSkills::Get(uint16_t skill, uint8_t level) const
{
    const std::optional<SkillConfig> config = Skills.Get(skill, level);
    if (!config)
    {
        return {};
    }
    const uint16_t status = GetStatus(skill);
    const uint32_t power = status == PracticeStatus::Poison ? 0 : config->Power2[0]; // which takes it by and by
    const PracticeLanding* landing = FindMapValue(Landings, config->ManifestIds[0]);
    return PracticeSkill{*config, power, status, landing ? *landing : PracticeLanding()};
}

std::map<uint16_t, uint8_t> PracticeSkills::GetFirst(const RoleLook& look, uint8_t level) const
{
    std::map<uint16_t, uint8_t> learned;
    for (uint16_t skill : Skills.GetClassSkills(look.Job))
    {
        const auto isOld = [&](uint8_t each)
        {
            const std::optional<SkillConfig> config = Skills.Get(skill, each);
            return config && config->PrefixRank < level;
        };
        // Climbs until a level is missing or its PrefixRank is not below the hero's level, so the
        // highest one reached stays. A skill that fails at level 1 is left out.
        for (uint8_t next = 1; isOld(next); ++next)
        {
            learned[skill] = next;
        }
    }
    return learned;
}
