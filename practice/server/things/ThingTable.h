#pragma once

#include "logic/thing/ThingAttributes.h"
#include "records/ThingRecord.h"

#include <map>
#include <unordered_map>

inline bool IsEmpty(const ThingRecord& slot)
{
    return std::holds_alternative<std::monostate>(slot);
}
// Of the stack; 0 for an empty slot.
inline uint32_t GetCount(const ThingRecord& slot)
{
    const auto* item = std::get_if<ItemRecord>(&slot);
    return item ? item->Count : !IsEmpty(slot);
}

// All kinds of things, as the game's own tables have them.
class PracticeThingTable
{
public:
    PracticeThingTable();

    // Null for an id that there is not.
    const ItemBaseAttribute* FindItem(uint32_t id) const;
    const EquipBaseAttribute* FindPiece(uint32_t id) const;
    const ThingAttribute* Find(uint32_t id) const;
    // Null without a slot, and for an empty one.
    const ThingAttribute* Find(const ThingRecord* slot) const;

    // A new one, or a stack; a piece of equipment is always one. The id must be known.
    ThingRecord Make(uint32_t id, uint16_t count = 1) const;
    // So many, in as few stacks as it takes.
    std::vector<ThingRecord> MakeStacks(uint32_t id, uint32_t count) const;
    // New ones, by the numbers that rewards and gifts have for them. An unknown one is left out.
    std::vector<ThingRecord> MakeRewards(const std::vector<int32_t>& numbers) const;
    bool Knows(const ThingRecord& thing) const; // one from an earlier server, perhaps
    static ThingGuid MakeGuid();
    // It may be his alone from then on.
    void Bind(ThingRecord& thing, ThingBinding when) const;

private:
    std::unordered_map<uint32_t, ItemBaseAttribute> Items;
    std::unordered_map<uint32_t, EquipBaseAttribute> Pieces;
    std::map<uint32_t, ThingRecord> Rewards; // by number
};
