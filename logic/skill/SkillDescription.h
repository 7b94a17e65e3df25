#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <string>

// The key of tables that have an entry for each level of something.
struct IdLevelKey
{
    uint16_t Id = 0;
    uint8_t Level = 0;
    auto operator<=>(const IdLevelKey&) const = default;
};

struct SkillDescriptionRecord
{
    std::u16string Name, Description;
};

// The names and descriptions of skills.
class SkillDescriptionTable
{
public:
    // In place of what was read before about the same.
    void Load(const std::string& path);

    // A level without texts of its own has those for all levels. "NULL" for an unknown skill.
    const SkillDescriptionRecord& Find(uint16_t skill, uint8_t level = 0) const;

private:
    std::map<IdLevelKey, SkillDescriptionRecord> Records;
};
