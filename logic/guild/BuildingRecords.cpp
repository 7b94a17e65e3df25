/*
 * Turns the server's records about guild buildings into the structs of the header, reading fields
 * in the order of the bytes. Every building passes through ReadBuildingId, so ids from different
 * records compare equal. Shrine values come as pairs of index and number, which ReadShrineChanges
 * collects and Apply later writes over values already held.
 */
#include "logic/guild/BuildingRecords.h"

#include "records/ReadList.h"

BuildingId ReadBuildingId(ByteReader& reader)
{
    BuildingId building;
    building.Kind = reader.Read<BuildingKind>();
    building.Index = reader.Read<uint8_t>();
    if (IsSingle(building.Kind))
    {
        // Without this the same building could turn up under two ids, 0 and 1.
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
    // Eight sites fill the 64 bytes from 44 to 108. Only two are read, so the orders need a Seek
    // of their own.
    reader.Seek(slots);
    for (size_t i = 0; i < Slots.size(); ++i)
    {
        Slots[i].Building = ReadBuildingId(reader);
        reader.Skip(2);
        Slots[i].ReadyTime = reader.Read<uint32_t>();
        // Bit i stands for site i: with open = 2 only the second one is open.
        Slots[i].IsOpen = open & 1 << i;
    }
    reader.Seek(orders);
    Waiting = ReadList(reader, places,
                       [](ByteReader& order)
                       {
                           const BuildingId building = ReadBuildingId(order);
                           order.Skip(6);
                           return building;
                       });
}

BuildingLevels::BuildingLevels(ByteReader& reader)
{
    constexpr uint32_t most = 1000; // a server could build without end
    reader.Skip(8);
    const uint32_t count = std::min(reader.Read<uint32_t>(), most);
    Why = reader.Read<Reason>();
    Entries = ReadList(reader, count,
                       [](ByteReader& entry)
                       {
                           const BuildingId building = ReadBuildingId(entry);
                           return Entry{building, entry.Read<uint8_t>()};
                       });
}

ShrineChanges ReadShrineChanges(ByteReader& reader)
{
    return ReadList(reader, reader.Read<uint8_t>(),
                    [](ByteReader& change)
                    {
                        // Read on its own line, because the order in which arguments of std::pair
                        // are evaluated is not fixed.
                        const auto index = change.Read<uint8_t>();
                        return std::pair(index, change.Read<uint32_t>());
                    });
}

void Apply(const ShrineChanges& changes, ShrineValues& values)
{
    for (const auto& [index, value] : changes)
    {
        // An index beyond the array is passed over. Values that no change names stay as they are.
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
