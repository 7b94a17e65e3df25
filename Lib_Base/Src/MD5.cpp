#include "Lib_Base/Inc/MD5.h"

#include "Lib_Base/Inc/Format.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>

namespace
{
using State = std::array<uint32_t, 4>;
constexpr size_t BlockSize = 64;

const std::array<uint32_t, 64> Sines = []
{
    std::array<uint32_t, 64> sines;
    for (int i = 0; i < 64; ++i)
    {
        sines[i] = uint32_t(std::floor(std::fabs(std::sin(i + 1.0)) * 4294967296.0));
    }
    return sines;
}();

void AddBlock(State& state, const char* block)
{
    constexpr int shifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    std::array<uint32_t, 16> words;
    std::memcpy(words.data(), block, BlockSize);

    auto [a, b, c, d] = state;
    for (int i = 0; i < 64; ++i)
    {
        uint32_t mixed = 0;
        int word = 0;
        switch (i / 16)
        {
        case 0:
            mixed = (b & c) | (~b & d);
            word = i;
            break;
        case 1:
            mixed = (b & d) | (c & ~d);
            word = 5 * i + 1;
            break;
        case 2:
            mixed = b ^ c ^ d;
            word = 3 * i + 5;
            break;
        case 3:
            mixed = c ^ (b | ~d);
            word = 7 * i;
            break;
        }
        uint32_t turned = std::rotl(a + mixed + Sines[i] + words[word % 16], shifts[i / 16][i % 4]);
        a = d;
        d = c;
        c = b;
        b += turned;
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
    explicit_bzero(words.data(), sizeof words);
}
}

std::string MD5String(std::string_view bytes)
{
    State state{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    uint64_t bits = bytes.size() * 8;
    for (; bytes.size() >= BlockSize; bytes.remove_prefix(BlockSize))
    {
        AddBlock(state, bytes.data());
    }
    // The bytes may be a password: nothing of them stays behind.
    std::array<char, 2 * BlockSize> end{};
    std::ranges::copy(bytes, end.begin());
    end[bytes.size()] = '\x80';
    size_t endSize = bytes.size() < BlockSize - sizeof bits ? BlockSize : 2 * BlockSize;
    std::memcpy(end.data() + endSize - sizeof bits, &bits, sizeof bits);
    for (size_t at = 0; at < endSize; at += BlockSize)
    {
        AddBlock(state, end.data() + at);
    }
    explicit_bzero(end.data(), end.size());

    std::string digits;
    for (uint32_t word : state)
    {
        for (int shift = 0; shift < 32; shift += 8)
        {
            digits += Format("%02x", word >> shift & 0xFF);
        }
    }
    return digits;
}
