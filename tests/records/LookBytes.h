#pragma once

#include "records/AvatarParts.h"

#include <string>

// What somebody wears: each number is another one, in the order of the record.
inline const std::string LookBytes = "0100 0200 0300 0400 0500 0600 0700 0800 0900 0a00 0b00 "
                                     "0c00 0d00 0e00 0f00 1000 1100 1200 1300 1400 1500 1600 ";

inline AvatarParts MakeLook()
{
    AvatarParts parts;
    uint16_t value = 0;
    for (AvatarPartLook& part : parts)
    {
        part.Id = ++value;
        part.Level = ++value;
    }
    return parts;
}
