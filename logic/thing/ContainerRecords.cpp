/*
 * Reads a run of things from one container, front to back.
 */
#include "logic/thing/ContainerRecords.h"

ContainerContent::ContainerContent(ByteReader& reader)
{
    reader.Skip(4);
    Container = ReadContainer(reader);
    IsPart = reader.Read<bool>();
    const auto count = reader.Read<uint8_t>();
    First = reader.Read<uint16_t>();
    // Stops before count is reached once the reader is no longer Ok.
    for (size_t i = 0; i < count && reader.Ok(); ++i)
    {
        Things.push_back(ReadThingRecord(reader));
    }
}
