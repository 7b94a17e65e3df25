#pragma once

#include "logic/shortcut/DefaultShortcuts.h"
#include "logic/thing/CurrencyManager.h"
#include "records/ThingPlace.h"
#include "records/ThingRecord.h"

#include <deque>
#include <map>

// What a role owns.
struct PracticeBelongings
{
    PracticeBelongings();
    void Pass(auto& fields) { fields(Slots, Enlarged, Money, Sold, Shortcuts); }

    // Null for a slot that is not open.
    ThingRecord* Find(const ThingPlace& place);
    ThingRecord* FindInBag(const ThingPlace& place); // null for what is worn or stored, too

    std::map<ContainerType, std::vector<ThingRecord>> Slots; // that are open
    std::map<ContainerType, uint8_t> Enlarged;               // by so many places that he has bought
    std::map<Currency, uint32_t> Money;
    std::deque<ThingRecord> Sold; // that he can have back
    ShortcutGroups Shortcuts;
};
