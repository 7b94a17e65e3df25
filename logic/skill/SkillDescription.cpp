/*
 * Reads names and descriptions into a map by id and level, where a nested row takes over whatever
 * it does not set itself.
 */
#include "logic/skill/SkillDescription.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

void SkillDescriptionTable::Load(const std::string& path)
{
    XMLBase file;
    file.Load(path);
    for (const XMLRow& skill : file.GetRows())
    {
        // Key and record live on through all rows of one skill, so a level row with only a
        // description keeps the name read before it. A row without "Level" is stored under 0,
        // where Find looks second.
        IdLevelKey key;
        SkillDescriptionRecord record;
        const auto read = [&](const XMLRow& row)
        {
            row.Read("ID", key.Id);
            row.Read("Level", key.Level);
            row.Read("Name", record.Name);
            row.Read("Description", record.Description);
            Records[key] = record;
        };
        read(skill);
        for (const XMLRow& level : skill.GetRows()) // each goes on from the one before
        {
            read(level);
        }
    }
}

const SkillDescriptionRecord& SkillDescriptionTable::Find(uint16_t skill, uint8_t level) const
{
    static const SkillDescriptionRecord unknown = {u"NULL", u"NULL"};
    for (const IdLevelKey& key : {IdLevelKey{skill, level}, IdLevelKey{skill, 0}})
    {
        if (const SkillDescriptionRecord* record = FindMapValue(Records, key))
        {
            return *record;
        }
    }
    return unknown;
}
