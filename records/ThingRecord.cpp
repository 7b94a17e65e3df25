/*
 * Compares stacks, and moves single things between bytes and records through the field list in
 * ThingRecord::Pass.
 */
#include "records/ThingRecord.h"

#include "records/ReadRecord.h"

#include <tuple>

bool IsSameStack(const ItemRecord& first, const ItemRecord& second)
{
    // Guid and Count stay out, so stacks of 3 and 7 can match.
    const auto getKind = [](const ItemRecord& item)
    { return std::tuple(item.Id, item.IsBound, item.ExpiredTime, item.ServerFlag, item.SpecialFlag); };
    return getKind(first) == getKind(second);
}

ThingRecord ReadThingRecord(ByteReader& reader)
{
    ThingRecord thing;
    FieldReader fields(reader);
    fields(thing);
    return thing;
}

void WriteThingRecord(ByteWriter& writer, const ThingRecord& thing)
{
    writer.WriteBytes(WriteFields(thing));
}
