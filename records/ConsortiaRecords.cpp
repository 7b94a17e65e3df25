/*
 * Passes texts of several lines behind their length in bytes; line feeds survive the reading.
 */
#include "records/ConsortiaRecords.h"

#include "Lib_Base/Inc/Strings.h"

void As::Lines::Read(ByteReader& bytes) const
{
    const size_t size = bytes.Read<uint16_t>();
    Value = bytes.ReadText16(std::min(size, bytes.Left()) / sizeof(char16_t));
    std::erase_if(Value, [](char16_t unit) { return (IsControl(unit) && unit != u'\n') || unit == u'|'; });
}

void As::Lines::Write(ByteWriter& bytes) const
{
    // The ending zero counts too: two letters are 3 units, 6 bytes.
    const size_t units = Value.size() + 1;
    bytes.Write(uint16_t(units * sizeof(char16_t)));
    bytes.WriteText16(Value, units);
}
