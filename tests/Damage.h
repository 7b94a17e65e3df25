#pragma once

#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <vector>

inline std::span<const std::byte> AsBytes(const std::string& content)
{
    return std::as_bytes(std::span(content));
}

// The beginning of a file. It ends where its memory ends, so that the sanitizer sees a read past it.
inline std::vector<std::byte> CutShort(const std::string& file, size_t size)
{
    const auto part = AsBytes(file).first(size);
    return {part.begin(), part.end()};
}

// Calls back with copies of a file in which one number after the other has gone to extremes.
template <typename Call>
void ForEachWrongNumber(const std::string& file, Call call)
{
    for (size_t position = 0; position + sizeof(uint32_t) <= file.size(); position += sizeof(uint32_t))
    {
        for (uint32_t number : {0u, 1u, uint32_t(file.size()) - 1, 0x7FFFFFFFu, 0x7FC00000u, 0xFFFFFFF0u, 0xFFFFFFFFu})
        {
            std::vector<std::byte> damaged = CutShort(file, file.size());
            std::memcpy(damaged.data() + position, &number, sizeof(number));
            call(damaged);
        }
    }
}
