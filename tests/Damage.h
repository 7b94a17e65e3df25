#pragma once

#include <cstdint>
#include <cstring>
#include <span>
#include <string>

inline std::span<const std::byte> AsBytes(const std::string& content)
{
    return std::as_bytes(std::span(content));
}

// Calls back with copies of a file in which one number after the other has gone to extremes. Each copy ends where its
// memory ends, so that the sanitizer sees a read past it.
template <typename Call>
void ForEachWrongNumber(const std::string& file, Call call)
{
    for (size_t position = 0; position + sizeof(uint32_t) <= file.size(); position += sizeof(uint32_t))
    {
        for (uint32_t number : {0u, 1u, uint32_t(file.size()) - 1, 0x7FFFFFFFu, 0x7FC00000u, 0xFFFFFFF0u, 0xFFFFFFFFu})
        {
            std::string damaged = file;
            damaged.shrink_to_fit();
            std::memcpy(damaged.data() + position, &number, sizeof(number));
            call(AsBytes(damaged));
        }
    }
}
