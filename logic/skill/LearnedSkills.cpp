/*
 * Keeps the level and source of each skill, and tells of changes through Changed. The first source
 * to add a skill owns it until it takes it back; special skills are in a set of their own.
 */
#include "logic/skill/LearnedSkills.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/world/object/GameObjectManager.h"

SkillUse LearnSkillSource::CheckUse(uint16_t) const
{
    return GetMainPlayer().GetStatusManager().CannotUseSkills() ? SkillUse::CannotUseSkills : SkillUse::Sent;
}

uint8_t LearnedSkills::GetLevel(uint16_t skill) const
{
    const Skill* learned = FindMapValue(Skills, skill);
    // For a skill without a source, being in the set gives 1, and not being there 0.
    return learned ? learned->Level : Special.contains(skill);
}

bool LearnedSkills::Add(uint16_t skill, uint8_t level, const ISkillSource& source)
{
    // An entry that exists stays as it is; a new one starts at level 0, so that its first real
    // level counts as a change.
    Skill& learned = Skills.try_emplace(skill, Skill{0, &source}).first->second;
    if (learned.Source != &source)
    {
        return false;
    }
    if (std::exchange(learned.Level, level) != level)
    {
        Changed(skill, level);
    }
    return true;
}

void LearnedSkills::AddSpecial(uint16_t skill)
{
    if (Special.insert(skill).second)
    {
        Changed(skill, 1);
    }
}

void LearnedSkills::Forget(const ISkillSource& source, const std::set<uint16_t>& kept)
{
    // Collected first, because erasing within the loop would invalidate its iterator. Each is gone
    // before its notice goes out.
    std::vector<uint16_t> forgotten;
    for (const auto& [skill, learned] : Skills)
    {
        if (learned.Source == &source && !kept.contains(skill))
        {
            forgotten.push_back(skill);
        }
    }
    for (uint16_t skill : forgotten)
    {
        Skills.erase(skill);
        Changed(skill, 0);
    }
}
