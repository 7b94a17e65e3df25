/*
 * Decodes notices about guild buildings and shrines out of a ByteReader, field after field in the
 * order of the bytes. Each Skip or Seek passes over bytes that are not used, so the reads after it
 * depend on its size. ReadBuildingId and ReadShrineChanges are shared by the records, and Apply
 * writes such changes into values that the caller keeps.
 */
#include "logic/social/guild/BuildingRecords.h"

BuildingId ReadBuildingId(ByteReader& reader)
{
    BuildingId building;
    building.Kind = reader.Read<BuildingKind>();
    building.Index = reader.Read<uint8_t>();
    if (IsSingle(building.Kind))
    {
        building.Index = 1; // some records say 0
    }
    return building;
}

// There is room for eight sites, of which two are used.
ConstructionNotice::ConstructionNotice(ByteReader& reader)
{
    constexpr size_t slots = 44, orders = 108;
    reader.Skip(4);
    Guild = reader.Read<uint32_t>();
    reader.Skip(1);
    const auto open = reader.Read<uint8_t>();
    const auto places = reader.Read<uint8_t>();
    reader.Seek(slots);
    for (size_t i = 0; i < Slots.size(); ++i)
    {
        Slots[i].Building = ReadBuildingId(reader);
        reader.Skip(2);
        Slots[i].ReadyTime = reader.Read<uint32_t>();
        // The shift binds tighter than the &, so this takes bit i: with open = 2 only slot 1 is
        // open.
        Slots[i].IsOpen = open & 1 << i;
    }
    // The orders have a fixed place, however many slots the loop above has read.
    reader.Seek(orders);
    for (uint8_t i = 0; i < places && reader.Ok(); ++i)
    {
        Waiting.push_back(ReadBuildingId(reader));
        reader.Skip(6);
    }
}

BuildingLevels::BuildingLevels(ByteReader& reader)
{
    constexpr size_t entrySize = 3, most = 1000; // a server could build without end
    reader.Skip(8);
    const auto count = reader.Read<uint32_t>();
    Why = reader.Read<Reason>();
    // The smallest of three limits counts: a count of 50 with 20 bytes left gives 20 / 3 = 6
    // entries.
    for (size_t left = std::min<size_t>({count, reader.Left() / entrySize, most}); left > 0; --left)
    {
        const BuildingId building = ReadBuildingId(reader);
        Entries.push_back({building, reader.Read<uint8_t>()});
    }
}

ShrineChanges ReadShrineChanges(ByteReader& reader)
{
    ShrineChanges changes;
    const auto count = reader.Read<uint8_t>();
    for (uint8_t i = 0; i < count && reader.Ok(); ++i)
    {
        // Read in a statement of its own, because C++ does not fix the order in which the
        // arguments of one call are evaluated.
        const auto index = reader.Read<uint8_t>();
        changes.emplace_back(index, reader.Read<uint32_t>());
    }
    return changes;
}

void Apply(const ShrineChanges& changes, ShrineValues& values)
{
    for (const auto& [index, value] : changes)
    {
        // The index comes from the record, so one past the end is passed over. Of two changes to
        // the same index the later one stays.
        if (index < values.size())
        {
            values[index] = value;
        }
    }
}

ShrineOwnerChange::ShrineOwnerChange(ByteReader& reader)
{
    reader.Skip(12);
    Shrine = ReadBuildingId(reader);
    reader.Skip(2);
    Owner = reader.Read<uint32_t>();
    Given = reader.Read<ConsortiaResult>();
}

ShrineCandidate::ShrineCandidate(ByteReader& reader)
{
    reader.Skip(12);
    Role = reader.Read<uint32_t>();
    reader.Skip(3);
    Changes = ReadShrineChanges(reader);
}

CancelAnswer::CancelAnswer(ByteReader& reader)
{
    reader.Skip(12);
    Building = ReadBuildingId(reader);
    reader.Skip(1);
    Given = reader.Read<ConsortiaResult>();
}
