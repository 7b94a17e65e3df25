#pragma once

#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/Strings.h"

// A name that a player has chosen, of up to so many units. It stands in texts of the game, where a bar would begin a
// colour or a link and a line feed another line: it has neither.
inline std::u16string ReadName(ByteReader& reader, size_t units)
{
    std::u16string name = reader.ReadText16(units);
    std::erase_if(name, [](char16_t unit) { return IsControl(unit) || unit == u'|'; });
    return name;
}
