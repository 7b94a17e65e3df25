/*
 * Goes down three levels of a table: each pass replaces the rows found so far with the rows inside
 * them and hands on the numbers read on the way.
 */
#include "logic/world/effect/NestedRows.h"

#include "Lib_Base/Inc/Log.h"

std::vector<NestedRow> GetNestedRows(const XMLBase& table, const std::array<const char*, 3>& names)
{
    std::vector<NestedRow> rows;
    for (const XMLRow row : table.GetRows())
    {
        rows.push_back({row});
    }
    for (size_t i = 0; i < names.size(); ++i)
    {
        // The list is moved out and left empty first, so that pushing inner rows does not disturb
        // this loop.
        for (NestedRow& outer : std::exchange(rows, {}))
        {
            if (!outer.Row.Read(names[i], outer.Numbers[i]))
            {
                LogSys("%s needs a number %s", outer.Row.GetPath().c_str(), names[i]);
                continue;
            }
            for (const XMLRow inner : outer.Row.GetRows())
            {
                rows.push_back({inner, outer.Numbers});
            }
        }
    }
    return rows;
}
