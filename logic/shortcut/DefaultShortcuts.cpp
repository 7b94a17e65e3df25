/*
 * Reads the first bar of each calling from a table, once for the prologue and once for the time
 * after it. Lists lead to callings, these to their two groups, and these to single entries, which
 * are written straight into their places.
 */
#include "logic/shortcut/DefaultShortcuts.h"

#include "Lib_Base/Inc/XMLBase.h"

#include <span>

namespace
{
void ReadGroup(const XMLRow& calling, const char* name, std::span<Shortcut> group)
{
    for (const XMLRow row : calling.GetRows(name))
    {
        for (const XMLRow entry : row.GetRows("ShortCut"))
        {
            // Starts outside of any group, so an entry that gives no index is passed over, as is
            // one whose index is too high.
            uint32_t slot = UINT32_MAX;
            entry.Read("Index", slot);
            if (slot < group.size())
            {
                entry.Read("type", group[slot].Kind);
                entry.Read("linkID", group[slot].Id);
            }
        }
    }
}

std::map<uint8_t, ShortcutGroups> ReadCallings(const XMLBase& table, const char* name)
{
    std::map<uint8_t, ShortcutGroups> callings;
    for (const XMLRow list : table.GetRows(name))
    {
        for (const XMLRow row : list.GetRows("Class"))
        {
            uint8_t calling = 0;
            row.Read("ID", calling);
            if (calling != 0)
            {
                // The group above is the first of the bar, the one below the second.
                ReadGroup(row, "BottomAbove", callings[calling][0]);
                ReadGroup(row, "BottomBelow", callings[calling][1]);
            }
        }
    }
    return callings;
}
}

DefaultShortcuts::DefaultShortcuts(const XMLBase& table)
    : In(ReadCallings(table, "In")), Out(ReadCallings(table, "Out"))
{
    for (const XMLRow root : table.GetRoots())
    {
        // With several roots, the last one that gives a scene counts.
        root.Read("SceneID", Map);
    }
}
