#include "core/config/Password.h"

#include "Lib_Base/Inc/MD5.h"
#include "platform/Text.h"

#include <array>
#include <cstring>

namespace
{
constexpr size_t LongestPassword = 511; // bytes
}

std::string DigestPassword(std::u16string_view password)
{
    // Each character by itself: a whole text would leave copies behind wherever it was converted or has grown.
    std::array<char, LongestPassword> narrow;
    size_t size = 0;
    for (const char16_t& unit : password)
    {
        std::string character = WideToAnsi({&unit, 1});
        size_t count = std::min(character.size(), narrow.size() - size);
        size += character.copy(narrow.data() + size, count);
    }
    std::string digest = MD5String({narrow.data(), size});
    explicit_bzero(narrow.data(), narrow.size());
    return digest;
}
