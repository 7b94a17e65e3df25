/*
 * Loads the texts for buildings, their levels, titles and duties from the file of one language,
 * and looks them up by number. Load fills the maps through ReadNames, and the getters go through
 * Get, which has an empty value ready for unknown numbers. They return references, so nothing is
 * copied.
 */
#include "logic/guild/ConsortiaText.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

namespace
{
using Names = std::map<uint32_t, std::u16string>;

void ReadNames(const XMLRow& section, const char* attribute, Names& names)
{
    for (const XMLRow& row : section.GetRows())
    {
        uint32_t id = 0;
        row.Read("ID", id);
        row.Read(attribute, names[id]);
    }
}

// The empty value is static because a reference to it leaves the function.
template <typename Key, typename Value>
const Value& Get(const std::map<Key, Value>& values, Key key)
{
    static const Value none;
    const Value* found = FindMapValue(values, key);
    return found ? *found : none;
}
}

bool ConsortiaText::Load(const std::string& languageFolder)
{
    XMLBase file;
    const bool isWhole = file.Load(languageFolder + "Text/ConsortiaText.xml");
    for (const XMLRow& section : file.GetRows("ConsortiaDescription"))
    {
        for (const XMLRow& row : section.GetRows())
        {
            uint16_t id = 0;
            row.Read("ID", id);
            Building& building = Buildings[id];
            row.Read("Name", building.Name);
            row.Read("Description", building.Description);
            // The rows inside a building are its levels. Their texts share one map for all
            // buildings, so two levels with the same ID would share an entry as well.
            ReadNames(row, "Description", LevelTexts);
        }
    }
    for (const XMLRow& section : file.GetRows("ConsortiaTitle"))
    {
        ReadNames(section, "Name", Titles);
    }
    for (const XMLRow& section : file.GetRows("ConsortiaJob"))
    {
        ReadNames(section, "Name", Duties);
    }
    return isWhole;
}

const ConsortiaText::Building& ConsortiaText::GetBuilding(uint16_t id) const
{
    return Get(Buildings, id);
}

const std::u16string& ConsortiaText::GetLevelText(uint16_t id) const
{
    // Get deduces Key from both the map and the number, so the types have to be the same.
    return Get(LevelTexts, uint32_t(id));
}

const std::u16string& ConsortiaText::GetTitle(uint32_t title) const
{
    return Get(Titles, title);
}

const std::u16string& ConsortiaText::GetDuty(uint32_t duty) const
{
    return Get(Duties, duty);
}
