/*
 * Reads the fields that need more than a plain copy. Names are cleaned, while numbers out of range
 * reject the whole record through its reader.
 */
#include "records/Fields.h"

#include "Lib_Base/Inc/Strings.h"
#include "records/Places.h"

void As::Name::Read(ByteReader& bytes) const
{
    // The whole field is read first, so what is erased doesn't shift the fields behind it.
    TextField::Read(bytes);
    std::erase_if(Value, [](char16_t unit) { return IsControl(unit) || unit == u'|'; });
}

void As::LastName::Read(ByteReader& bytes) const
{
    // With 10 bytes left, at most 5 units are read.
    Name(Value, std::min(Units, bytes.Left() / sizeof(char16_t))).Read(bytes);
}

void As::Place::Read(ByteReader& bytes) const
{
    constexpr float highest = 10'000;
    bytes.ReadAll(Value.x, Value.y, Value.z);
    // A height that is not a number fails the negated comparison too.
    if (!IsOnMap(Value.x, Value.z) || !(std::fabs(Value.y) <= highest))
    {
        bytes.Reject();
    }
}

void As::Place::Write(ByteWriter& bytes) const
{
    bytes.Write(Value.x);
    bytes.Write(Value.y);
    bytes.Write(Value.z);
}

void As::Ground::Read(ByteReader& bytes) const
{
    bytes.ReadAll(Value.x, Value.y);
    if (!IsOnMap(Value.x, Value.y))
    {
        bytes.Reject();
    }
}

void As::Ground::Write(ByteWriter& bytes) const
{
    bytes.Write(Value.x);
    bytes.Write(Value.y);
}

void As::Speed::Read(ByteReader& bytes) const
{
    bytes.ReadAll(Value);
    if (!(Value >= 0 && Value <= MapReach))
    {
        bytes.Reject();
    }
}

void As::Direction::Read(ByteReader& bytes) const
{
    bytes.ReadAll(Value);
    if (!std::isfinite(Value))
    {
        bytes.Reject();
    }
}
