/*
 * Fills a guild and a guild member from a record, field by field, so the order of the reads is the
 * layout of the bytes and must not be changed.
 */
#include "logic/guild/Consortia.h"

#include "records/ReadName.h"

Consortia::Consortia(ByteReader& reader)
{
    Id = reader.Read<uint32_t>();
    Name = ReadName(reader, NameUnits);
    Union = reader.Read<uint32_t>();
    UnionName = ReadName(reader, NameUnits);
    ChairmanName = ReadName(reader, NameUnits);
    Level = reader.Read<uint8_t>();
    MemberCount = reader.Read<uint8_t>();
    SeniorCount = reader.Read<uint8_t>();
    // The size of each array decides how many numbers are taken, so resizing Values would shift
    // Resources too.
    reader.ReadInto(std::span<uint32_t>(Values));
    reader.ReadInto(std::span<uint32_t>(Resources));
}

ConsortiaMember::ConsortiaMember(ByteReader& reader)
{
    Role = reader.Read<uint32_t>();
    Name = ReadName(reader, Consortia::NameUnits);
    Level = reader.Read<uint8_t>();
    Look.Job = reader.Read<uint8_t>();
    Look.Race = reader.Read<uint8_t>();
    Duty = reader.Read<ConsortiaDuty>();
    Title = reader.Read<uint8_t>();
    Gifts = reader.Read<uint32_t>();
    Merit = reader.Read<uint32_t>();
    Tasks = reader.Read<uint32_t>();
    MostTasks = reader.Read<uint32_t>();
    // These four bytes are not kept, but must be passed to reach IsPresent.
    reader.Skip(4);
    IsPresent = reader.Read<bool>();
}
