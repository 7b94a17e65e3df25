/*
 * Turns hand-written hexadecimal text into bytes, field by field, for the comparisons in
 * ExpectBytes.
 */
#include "tests/records/RecordBytes.h"

#include <sstream>

std::vector<std::byte> ParseBytes(const std::string& text, std::byte unread)
{
    std::vector<std::byte> bytes;
    std::istringstream fields(text);
    for (std::string field; fields >> field;)
    {
        if (field[0] == '-')
        {
            bytes.resize(bytes.size() + std::stoul(field.substr(1)), unread);
            continue;
        }
        const size_t colon = field.find(':'), end = bytes.size();
        for (size_t i = 0; i < std::min(colon, field.size()); i += 2)
        {
            bytes.push_back(std::byte(std::stoul(field.substr(i, 2), nullptr, 16)));
        }
        // The number after the colon is decimal and counts the given bytes too: 41:40 adds 0x41
        // and 39 zeros, not 40.
        bytes.resize(colon < field.size() ? end + std::stoul(field.substr(colon + 1)) : bytes.size());
    }
    return bytes;
}
