/*
 * Reads the costs and materials of gem work from an XML table into maps and answers price queries
 * from them. Load hands the file to Read, which refills the maps and the two additions; until then
 * the getters give zeros. A price multiplies a coefficient, chosen by gem level or hole, by base
 * money, chosen by the equipment's level. A lookup without a row falls back to a shared row of
 * defaults, so it gives 0 instead of failing.
 */
#include "logic/service/BijouBesetInfo.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

#include <algorithm>

namespace
{
// The first of two with the same key stays.
template <typename Map, typename Read>
bool ReadSection(const XMLBase& file, const char* section, const char* keyName, Map& rows, Read read)
{
    // Emptied even when the section turns out to be absent, so a second Read leaves no rows of the
    // first behind.
    rows.clear();
    const std::vector<XMLRow> sections = file.GetRows(section);
    for (const XMLRow& each : sections)
    {
        for (const XMLRow& row : each.GetRows())
        {
            // Starts at 0, the key that Read later looks for to find a soul type without a number.
            typename Map::key_type key{};
            typename Map::mapped_type value;
            row.Read(keyName, key);
            read(row, value);
            rows.try_emplace(key, std::move(value));
        }
    }
    return !sections.empty();
}

// Takes the first element of that name and returns the outcome of reading it. Without such an
// element, value keeps what the caller put there, which is why Read zeroes both additions first.
bool ReadValue(const XMLBase& file, const char* name, float& value)
{
    for (const XMLRow& section : file.GetRows("AdditionInfo"))
    {
        for (const XMLRow& row : section.GetRows(name))
        {
            return row.Read("Value", value);
        }
    }
    return false;
}

uint32_t Multiply(float factor, uint32_t base)
{
    constexpr double most = UINT32_MAX; // which nobody can pay
    return uint32_t(std::clamp(double(factor) * base, 0.0, most));
}

template <typename Map>
const typename Map::mapped_type& GetRow(const Map& rows, uint32_t key)
{
    // Static, so that the returned reference outlives the call. References to real rows last only
    // until the next Read clears the map.
    static const typename Map::mapped_type none;
    const auto* row = FindMapValue(rows, key);
    return row ? *row : none;
}
}

bool BijouBesetInfo::Load()
{
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "Thing/BijouBesetInfo.xml");
    return Read(file);
}

bool BijouBesetInfo::Read(const XMLBase& file)
{
    MatchingAddition = HolySoulAddition = 0;
    bool isWhole = ReadSection(file, "RelateThingLV", "ThingLv", ThingLevels,
                               [](const XMLRow& row, ThingLevel& level)
                               {
                                   row.Read("BesetBaseMoney", level.BesetBaseMoney);
                                   row.Read("PryBaseMoney", level.PryBaseMoney);
                                   row.Read("DrillBaseMoney", level.DrillBaseMoney);
                               });
    // With &= the right side runs even when an earlier part failed; && would skip it and keep old
    // rows in that map.
    isWhole &= ReadSection(file, "RelateBijouLV", "BijouLv", BijouLevels,
                           [](const XMLRow& row, BijouLevel& level)
                           {
                               row.Read("BesetItemID", level.BesetItemID);
                               row.Read("BesetItemNum", level.BesetItemNum);
                               row.Read("BesetMoneyCoefficient", level.BesetMoneyCoefficient);
                               row.Read("PryItemID", level.PryItemID);
                               row.Read("PryItemNum", level.PryItemNum);
                               row.Read("PryMoneyCoefficient", level.PryMoneyCoefficient);
                           });
    isWhole &= ReadSection(file, "RelateAperture", "ApertureIndex", Apertures,
                           [](const XMLRow& row, Aperture& hole)
                           {
                               row.Read("DrillItemID", hole.DrillItemID);
                               row.Read("DrillItemNum", hole.DrillItemNum);
                               row.Read("DrillColorRandomID", hole.DrillColorRandomID);
                               row.Read("DrillMoneyCoefficient", hole.DrillMoneyCoefficient);
                               row.Read("DrillProbability", hole.DrillProbability);
                           });
    isWhole &= ReadSection(file, "ColorRandom", "ID", ColorChances,
                           [](const XMLRow& row, ColorChance& chance)
                           {
                               row.Read("None", chance.None);
                               row.Read("Red", chance.Red);
                               row.Read("Blue", chance.Blue);
                               row.Read("Yellow", chance.Yellow);
                           });
    // One level deeper than the other sections: each row is a type, and its child rows are the
    // souls. A repeated type is dropped with its souls, not merged into the first.
    isWhole &= ReadSection(file, "HolySoul", "Type", HolySouls,
                           [](const XMLRow& type, std::vector<HolySoul>& souls)
                           {
                               for (const XMLRow& row : type.GetRows())
                               {
                                   HolySoul& soul = souls.emplace_back();
                                   row.Read("ID", soul.ID);
                                   row.Read("AppendAttributeID", soul.AppendAttributeID);
                                   row.Read("ColorRandomID", soul.ColorRandomID);
                                   row.Read("Probability", soul.Probability);
                                   row.Read("Matching", soul.Matching);
                               }
                           });
    isWhole &= !HolySouls.contains(0); // one without a type
    isWhole &= ReadValue(file, "MatchingAddition", MatchingAddition);
    isWhole &= ReadValue(file, "HolySoulAddition", HolySoulAddition);
    return isWhole;
}

const BijouBesetInfo::BijouLevel& BijouBesetInfo::GetBijouLevel(uint32_t level) const
{
    return GetRow(BijouLevels, level);
}

const BijouBesetInfo::Aperture& BijouBesetInfo::GetAperture(size_t open) const
{
    // Rows are numbered from 1, so with 2 holes open the next one is row 3.
    return GetRow(Apertures, uint32_t(open + 1));
}

uint32_t BijouBesetInfo::GetDrillMoney(size_t open, uint32_t thingLevel) const
{
    return Multiply(GetAperture(open).DrillMoneyCoefficient, GetRow(ThingLevels, thingLevel).DrillBaseMoney);
}

// The gem's level picks the factor and the equipment's level the base. Both are plain numbers, so
// swapped arguments still compile.
uint32_t BijouBesetInfo::GetBesetMoney(uint32_t gemLevel, uint32_t thingLevel) const
{
    return Multiply(GetBijouLevel(gemLevel).BesetMoneyCoefficient, GetRow(ThingLevels, thingLevel).BesetBaseMoney);
}

uint32_t BijouBesetInfo::GetPryMoney(uint32_t gemLevel, uint32_t thingLevel) const
{
    return Multiply(GetBijouLevel(gemLevel).PryMoneyCoefficient, GetRow(ThingLevels, thingLevel).PryBaseMoney);
}
