#pragma once

#include "records/ShortcutRecords.h"

#include <map>

class XMLBase;

// What lies on the bar of somebody who has only begun, by his calling.
struct DefaultShortcuts
{
    DefaultShortcuts() = default;
    explicit DefaultShortcuts(const XMLBase& table);

    int32_t Map = -1;                      // of the prologue; -1 without one
    std::map<uint8_t, ShortcutGroups> In;  // there
    std::map<uint8_t, ShortcutGroups> Out; // once it is over
};
