#pragma once

#include "core/message/NetMessage.h"

#include <vector>

// A record of that total size whose body differs from byte to byte.
inline std::vector<std::byte> MakeRecord(uint16_t identifier, size_t size)
{
    std::vector<std::byte> record(size);
    for (size_t i = 0; i < size; ++i)
    {
        record[i] = std::byte(i * 7 + identifier);
    }
    const uint16_t header[] = {uint16_t(size), identifier};
    std::memcpy(record.data(), header, sizeof(header));
    return record;
}
