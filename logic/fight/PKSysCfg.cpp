/*
 * Holds the rows of PK values and finds the one that a value has reached.
 */
#include "logic/fight/PKSysCfg.h"

#include "Lib_Base/Inc/XMLBase.h"

#include <algorithm>
#include <ranges>

bool PKSysCfg::Load(const std::string& path)
{
    Rows.clear();
    XMLBase table;
    const bool isRead = table.Load(path);
    for (XMLRow source : table.GetRows())
    {
        Row& row = Rows.emplace_back();
        source.Read("PK", row.PK);
        source.Read("Color", row.Color);
        source.Read("AutoRelive", row.AutoRelive);
        source.Read("MapID", row.MapID);
    }
    return isRead;
}

// Null below the least value.
const PKSysCfg::Row* PKSysCfg::FindReached(uint32_t value) const
{
    // The rows must rise by PK, as the search runs from the last: with 0, 100 and 200, a value of
    // 150 finds the row of 100.
    for (const Row& row : std::views::reverse(Rows))
    {
        if (row.PK <= int64_t(value))
        {
            return &row;
        }
    }
    return nullptr;
}

uint32_t PKSysCfg::GetColorByPK(uint32_t value) const
{
    const Row* row = FindReached(value);
    // A negative colour becomes huge by the cast and gives 0 too, so the result fits a table of
    // three.
    return row && uint32_t(row->Color) <= WorstColor ? uint32_t(row->Color) : 0;
}

const PKSysCfg::Row* PKSysCfg::FindRowByPK(uint32_t value) const
{
    const Row* row = FindReached(value);
    return row || Rows.empty() ? row : &Rows.front();
}

bool PKSysCfg::IsPKMap(int32_t map) const
{
    // Rows without a map hold 0.
    return map > 0 && std::ranges::find(Rows, map, &Row::MapID) != Rows.end();
}
