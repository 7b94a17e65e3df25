#pragma once

#include "core/message/MessageRecord.h"
#include "logic/thing/ThingPlace.h"
#include "logic/thing/ThingRecord.h"

#include <vector>

// How wishes about things begin, and what the server tells of containers. What answers a wish has its number, and
// begins with how it went: anything but 0 is a refusal.

inline ContainerType ReadContainer(ByteReader& reader)
{
    return reader.Read<ContainerType>();
}
inline ThingPlace ReadThingPlace(ByteReader& reader)
{
    const ContainerType container = ReadContainer(reader);
    return {container, reader.Read<uint8_t>()};
}
inline void WritePlace(ByteWriter& record, const ThingPlace& place)
{
    record.Write(place.Container);
    record.Write(uint8_t(place.Slot));
}
// About what lies there.
inline MessageRecord BeginWish(uint16_t identifier, const ThingPlace& place)
{
    MessageRecord record(identifier);
    record.Write(uint8_t()); // how it went
    WritePlace(record, place);
    return record;
}

// A thing comes into an empty slot.
struct ThingAdded
{
    static constexpr uint16_t Identifier = 21500;
    explicit ThingAdded(ByteReader& reader)
    {
        reader.Skip(4);
        Place = ReadThingPlace(reader);
        Thing = ReadThingRecord(reader);
    }
    ThingPlace Place;
    ThingRecord Thing;
};

// One that lies there is something else now.
struct ThingRenewed : ThingAdded
{
    static constexpr uint16_t Identifier = 21508;
    using ThingAdded::ThingAdded;
};

// Only its time is another one.
struct ThingTimeRenewed
{
    static constexpr uint16_t Identifier = 21517;
    explicit ThingTimeRenewed(ByteReader& reader)
    {
        reader.Skip(4);
        Place = ReadThingPlace(reader);
        reader.Skip(2);
        ExpiredTime = reader.Read<uint64_t>();
    }
    ThingPlace Place;
    uint64_t ExpiredTime;
};

// It is gone: thrown away, used up, sold …
struct ThingRemoved
{
    static constexpr uint16_t Identifier = 21501;
    explicit ThingRemoved(ByteReader& reader)
    {
        reader.Skip(4);
        IsRefused = reader.Read<bool>();
        Place = ReadThingPlace(reader);
    }
    bool IsRefused;
    ThingPlace Place;
};

// Both slots are in the same container.
struct ThingsMoved
{
    explicit ThingsMoved(ByteReader& reader)
    {
        reader.Skip(4);
        IsRefused = reader.Read<bool>();
        From = ReadThingPlace(reader);
        To = {From.Container, reader.Read<uint8_t>()};
    }
    bool IsRefused;
    ThingPlace From, To;
};
struct ThingMoved : ThingsMoved
{
    static constexpr uint16_t Identifier = 21502;
    using ThingsMoved::ThingsMoved;
};
struct ThingsExchanged : ThingsMoved
{
    static constexpr uint16_t Identifier = 21503;
    using ThingsMoved::ThingsMoved;
};
struct ThingsMerged : ThingsMoved
{
    static constexpr uint16_t Identifier = 21506;
    explicit ThingsMerged(ByteReader& reader) : ThingsMoved(reader)
    {
        FromCount = reader.Read<uint16_t>();
        ToCount = reader.Read<uint16_t>();
    }
    uint16_t FromCount, ToCount; // that there are now
};

// The answer to 21504, which has no result.
struct ThingSplit : ThingsMoved
{
    static constexpr uint16_t Identifier = 21505;
    explicit ThingSplit(ByteReader& reader) : ThingsMoved(reader)
    {
        Count = reader.Read<uint8_t>();
        reader.Skip(3);
        reader.ReadInto(std::span<uint32_t>(Guid));
    }
    uint8_t Count; // in the new stack
    ThingGuid Guid;
};

struct ContainerTidied
{
    static constexpr uint16_t Identifier = 21516;
    explicit ContainerTidied(ByteReader& reader)
    {
        reader.Skip(4);
        IsRefused = reader.Read<bool>();
        Container = ReadContainer(reader);
    }
    bool IsRefused; // else its content follows
    ContainerType Container;
};

struct ContainerCapacity
{
    static constexpr uint16_t Identifier = 21507;
    explicit ContainerCapacity(ByteReader& reader)
    {
        reader.Skip(4);
        Container = ReadContainer(reader);
        Slots = reader.Read<uint8_t>();
    }
    ContainerType Container;
    uint8_t Slots; // that are open
};

// What lies in slots that follow each other.
struct ContainerContent
{
    static constexpr uint16_t Identifier = 21509;
    explicit ContainerContent(ByteReader& reader);
    ContainerType Container;
    bool IsPart; // the other slots stay as they are; else they are empty
    uint16_t First;
    std::vector<ThingRecord> Things;
};
