/*
 * Builds finished things from the rows of an XML table and hands them out by number. SetUp loads
 * the table, ReadThingInfo turns its two sections into records in one map, and each record then
 * becomes a Thing that Find lends out until Release. Both steps are all or nothing: one bad row,
 * or one record that makes no Thing, empties the whole map and leaves a line in the log. Times of
 * expiry depend on ThingAttributeManager, so a thing whose attributes are not known there gets 0.
 */
#include "logic/thing/ThingInfo.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/thing/ThingAttributeManager.h"

#include <algorithm>

namespace
{
// Its form depends on how the thing counts its time.
uint64_t ReadExpiredTime(const XMLRow& row, uint32_t thing)
{
    std::string_view text;
    // The attributes are looked up only when the row has a time. Without a time or without
    // attributes the mode counts as Lasting, which gives 0.
    const ThingAttribute* attributes =
        row.Read("ExpiredTime", text) ? ThingAttributeManager::Instance().FindThingAttribute(thing) : nullptr;
    switch (attributes ? attributes->TimeMode : ThingTimeMode::Lasting)
    {
    // A negative result becomes 0 before the cast: as an unsigned number, -1 would be a time
    // without end.
    case ThingTimeMode::Until: return uint64_t(std::max<int64_t>(TimeTools::ParseShortTime(text), 0));
    case ThingTimeMode::Remaining:
    case ThingTimeMode::Seconds:
    case ThingTimeMode::SecondsToo: return uint64_t(std::max<int64_t>(TimeTools::ParseDateTimeText(text), 0));
    default: return 0;
    }
}

void ReadHead(const XMLRow& row, ThingHead& thing)
{
    row.Read("ThingID", thing.Id);
    row.Read("Bind", thing.IsBound);
    // Comes after ThingID, since the Id decides how the text is read.
    thing.ExpiredTime = ReadExpiredTime(row, thing.Id);
}

ItemRecord ReadItem(const XMLRow& row)
{
    ItemRecord item;
    ReadHead(row, item);
    row.Read("Overlap", item.Count);
    row.Read("ServerFlag", item.ServerFlag);
    row.Read("SpecialFlag", item.SpecialFlag);
    return item;
}

// One value for each slot. A list that is too long says nothing.
template <auto Member>
void ReadSlots(const XMLRow& row, const char* name, EquipmentRecord& equipment)
{
    std::vector<int32_t> values;
    row.Read(name, values);
    // The length is part of the condition, so a list that is too long makes no round at all. A
    // shorter one leaves the remaining slots as they were.
    for (size_t i = 0; values.size() <= equipment.Slots.size() && i < values.size(); ++i)
    {
        auto& value = equipment.Slots[i].*Member;
        // Cuts to the width of the field: in one of eight bits, 300 would become 44.
        value = std::decay_t<decltype(value)>(values[i]);
    }
}

EquipmentRecord ReadEquipment(const XMLRow& row)
{
    EquipmentRecord equipment;
    ReadHead(row, equipment);
    row.Read("MaxConso", equipment.MaxConso);
    row.Read("Conso", equipment.Conso);
    row.Read("Quality", equipment.Quality);
    row.Read("SlotNum", equipment.SlotNum);
    ReadSlots<&EquipmentSlot::Colour>(row, "SlotColour", equipment);
    ReadSlots<&EquipmentSlot::BijouColour>(row, "BijouColour", equipment);
    ReadSlots<&EquipmentSlot::BijouAttribId>(row, "BijouAttribID", equipment);
    ReadSlots<&EquipmentSlot::AttributeValue>(row, "AttributeValue", equipment);
    constexpr size_t mostLetters = 16;
    if (row.Read("Name", equipment.Name) && equipment.Name.size() > mostLetters)
    {
        // A name that is too long is dropped whole, not shortened.
        equipment.Name.clear();
    }
    row.Read("MaxDurable", equipment.MaxDurable);
    row.Read("CurrentDurable", equipment.CurrentDurable);
    // Without a current value, or with 0, the piece counts as undamaged: 0 of 50 is shown as 50 of
    // 50.
    equipment.CurrentDurable = equipment.CurrentDurable ? equipment.CurrentDurable : equipment.MaxDurable;
    std::vector<int32_t> kinds;
    row.Read("AppraisalAttriType", kinds);
    if (kinds.size() <= equipment.AppraisalAttriType.size())
    {
        std::ranges::transform(kinds, equipment.AppraisalAttriType.begin(), [](int32_t kind) { return uint8_t(kind); });
    }
    row.Read("StarPoint", equipment.StarPoint);
    row.Read("AppraisalScores", equipment.AppraisalScores);
    row.Read("Fraction", equipment.Fraction);
    row.Read("Energy", equipment.Energy);
    return equipment;
}

// False when a row has no number of its own.
template <typename ReadThing>
bool ReadSection(const XMLBase& table, const char* name, ReadThing read, std::map<uint32_t, ThingRecord>& things)
{
    bool isSound = true;
    for (const XMLRow& section : table.GetRows(name))
    {
        for (const XMLRow& row : section.GetRows())
        {
            uint32_t number = 0;
            row.Read("ID", number);
            // Both sections fill the same map, so emplace also fails when an item and a piece of
            // equipment share a number. After the first failure the && reads no further row.
            isSound = isSound && number != 0 && things.emplace(number, read(row)).second;
        }
    }
    return isSound;
}
}

std::map<uint32_t, ThingRecord> ReadThingInfo(const XMLBase& table)
{
    std::map<uint32_t, ThingRecord> things;
    const bool isSound =
        ReadSection(table, "Item", ReadItem, things) && ReadSection(table, "Equipment", ReadEquipment, things);
    if (!isSound)
    {
        LogSys("ThingInfo.xml: a thing has no number of its own, and so none of them is shown");
        things.clear();
    }
    return things;
}

void ThingInfo::SetUp()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetLocalizationPath() + "Settings/Sys/Thing/ThingInfo.xml");
    for (const auto& [number, record] : ReadThingInfo(table))
    {
        Things[number] = Thing::Create(record);
    }
    // Null things were stored above like the others and are sought here. The log needs the number
    // before Clear takes the entry away.
    const auto wrong = std::ranges::find_if(Things, [](const auto& each) { return !each.second; });
    if (wrong != Things.end())
    {
        LogSys("ThingInfo.xml: %u cannot be, and so none of them is shown", wrong->first);
        Things.clear();
    }
}

const Thing* ThingInfo::Find(uint32_t number) const
{
    const std::unique_ptr<Thing>* thing = FindMapValue(Things, number);
    return thing ? thing->get() : nullptr;
}
