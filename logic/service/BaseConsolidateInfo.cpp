/*
 * Reads the prices and chances of strengthening and the materials for raising its limit from an
 * XML file, and looks them up by level. Read() takes both tables or neither: when one of them is
 * not complete, both are left empty and each lookup gives null. Pointers that the lookups return
 * lead into the tables and are void after the next Read().
 */
#include "logic/service/BaseConsolidateInfo.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

// Levels count from 1 and rows from 0: level 1 is rows[0]. Level 0 has to be turned down before
// the subtraction, which would wrap round.
template <typename Row>
static const Row* FindRow(const std::vector<Row>& rows, uint32_t level)
{
    return level >= 1 && level <= rows.size() ? &rows[level - 1] : nullptr;
}

bool BaseConsolidateInfo::Load()
{
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "Thing/BaseConsolidateInfo.xml");
    return Read(file);
}

bool BaseConsolidateInfo::Read(const XMLBase& file)
{
    Levels.clear();
    UpperLimits.clear();
    const bool isWhole = ReadLevels(file) && ReadUpperLimits(file);
    if (!isWhole)
    {
        Levels.clear();
        UpperLimits.clear();
    }
    return isWhole;
}

bool BaseConsolidateInfo::ReadLevels(const XMLBase& file)
{
    for (const XMLRow& section : file.GetRows("Consolidate"))
    {
        for (const XMLRow& type : section.GetRows())
        {
            uint32_t number = 0;
            std::vector<Level> levels;
            for (const XMLRow& row : type.GetRows())
            {
                Level& level = levels.emplace_back();
                row.Read("Probability", level.Probability);
                row.Read("Energy", level.Energy);
                row.Read("Money", level.Money);
            }
            // The level of a row is its position in the file, as no number is read for it. A row
            // too few or too many would shift the prices, so the whole file is refused.
            if (!type.Read("ConsoType", number) || number == 0 || levels.size() != LevelCount)
            {
                return false;
            }
            // When a type is there twice, the first one counts.
            Levels.try_emplace(number, std::move(levels));
        }
    }
    return !Levels.empty();
}

bool BaseConsolidateInfo::ReadUpperLimits(const XMLBase& file)
{
    for (const XMLRow& section : file.GetRows("UpgradeUpperLimit"))
    {
        for (const XMLRow& row : section.GetRows())
        {
            UpperLimit& limit = UpperLimits.emplace_back();
            row.Read("ThingID", limit.ThingID);
            row.Read("ThingNum", limit.ThingNum);
        }
    }
    // The rows of all sections are counted together, and here too the position is the level.
    return UpperLimits.size() == LevelCount;
}

const BaseConsolidateInfo::Level* BaseConsolidateInfo::FindLevel(uint32_t type, uint32_t level) const
{
    const std::vector<Level>* levels = FindMapValue(Levels, type);
    return levels ? FindRow(*levels, level) : nullptr;
}

const BaseConsolidateInfo::UpperLimit* BaseConsolidateInfo::FindUpperLimit(uint32_t level) const
{
    return FindRow(UpperLimits, level);
}
