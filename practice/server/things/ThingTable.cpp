/*
 * Reads the kinds of things from the game's tables once and makes new things from them. Items and
 * pieces of equipment lie in two maps, and a search by id looks among the items first and then
 * among the pieces. Whatever is made here gets a guid of its own, by which one thing is told from
 * another of the same kind.
 */
#include "practice/server/things/ThingTable.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/thing/ThingInfo.h"
#include "practice/server/Tables.h"

#include <algorithm>
#include <atomic>
#include <ctime>

PracticeThingTable::PracticeThingTable() : Rewards(ReadThingInfo(ReadPracticeTable("Thing/ThingInfo.xml")))
{
    const auto read = [](const std::string& name, auto& things)
    { ReadThings(ReadPracticeTable("Thing/" + name), name, things); };
    read("ItemBaseAttribute.xml", Items);
    read("EquipBaseAttribute.xml", Pieces);
}

const ItemBaseAttribute* PracticeThingTable::FindItem(uint32_t id) const
{
    return FindMapValue(Items, id);
}

const EquipBaseAttribute* PracticeThingTable::FindPiece(uint32_t id) const
{
    return FindMapValue(Pieces, id);
}

const ThingAttribute* PracticeThingTable::Find(uint32_t id) const
{
    const ThingAttribute* item = FindItem(id);
    return item ? item : FindPiece(id);
}

const ThingAttribute* PracticeThingTable::Find(const ThingRecord* slot) const
{
    const ThingHead* thing = slot ? GetHead(*slot) : nullptr;
    return thing ? Find(thing->Id) : nullptr;
}

ThingGuid PracticeThingTable::MakeGuid()
{
    // The counter tells apart the things of one run, and the second of the start those of
    // different runs. The counter is atomic, so two threads cannot get the same number.
    static std::atomic<uint32_t> last = 0;
    static const auto start = uint32_t(std::time(nullptr)); // things of earlier servers are still there
    return {++last, start};
}

ThingRecord PracticeThingTable::Make(uint32_t id, uint16_t count) const
{
    if (const ItemBaseAttribute* kind = FindItem(id))
    {
        ItemRecord item;
        item.Id = id;
        item.Guid = MakeGuid();
        item.Count = count;
        if (kind->Type == ItemType::Gem)
        {
            // Gem 9102, for example, gets strength 2 * 3 = 6 and effect 1102, which makes 600'000
            // + 11'020 = 611'020.
            const uint32_t strength = id % 100 * (id < 9400 ? 3 : 15), effect = id - 8000;
            item.SpecialFlag = strength * 100'000 + effect * 10;
        }
        return item;
    }
    constexpr uint8_t durable = 100;
    EquipmentRecord piece;
    piece.Id = id;
    piece.Guid = MakeGuid();
    // Whole fives of the level count, so level 23 gives quality 4. An id that is neither item nor
    // piece makes at() throw.
    piece.Quality = uint8_t(Pieces.at(id).PlayLv / 5); // what strong heroes wear is rare
    piece.MaxDurable = piece.CurrentDurable = durable;
    piece.MaxConso = 5; // a smith can raise it
    return piece;
}

std::vector<ThingRecord> PracticeThingTable::MakeStacks(uint32_t id, uint32_t count) const
{
    const ItemBaseAttribute* kind = FindItem(id);
    const uint32_t most = kind ? kind->Overlap : 1;
    std::vector<ThingRecord> stacks;
    // With an overlap of 99, a count of 250 becomes stacks of 99, 99 and 52. Equipment has no
    // overlap and comes one by one.
    for (; count > 0; count -= std::min(count, most))
    {
        stacks.push_back(Make(id, uint16_t(std::min(count, most))));
    }
    return stacks;
}

std::vector<ThingRecord> PracticeThingTable::MakeRewards(const std::vector<int32_t>& numbers) const
{
    std::vector<ThingRecord> things;
    for (const int32_t number : numbers)
    {
        if (const ThingRecord* thing = FindMapValue(Rewards, uint32_t(number)))
        {
            things.push_back(*thing);
            // The table's thing is only a pattern. Without a new guid, two rewards of the same
            // number would pass for one thing.
            GetHead(things.back())->Guid = MakeGuid();
        }
    }
    return things;
}

bool PracticeThingTable::Knows(const ThingRecord& thing) const
{
    const auto* item = std::get_if<ItemRecord>(&thing);
    const auto* piece = std::get_if<EquipmentRecord>(&thing);
    // An empty slot is neither item nor piece and so counts as unknown, as does a stack of 0.
    return item ? FindItem(item->Id) && item->Count != 0
                : piece && FindPiece(piece->Id) && piece->Conso <= EquipmentRecord::MostConso &&
                      piece->SlotNum <= EquipmentRecord::MostSlots;
}

void PracticeThingTable::Bind(ThingRecord& thing, ThingBinding when) const
{
    if (const ThingAttribute* kind = Find(&thing))
    {
        // What is bound already stays bound, whatever the moment.
        GetHead(thing)->IsBound |= kind->BindType == when;
    }
}
