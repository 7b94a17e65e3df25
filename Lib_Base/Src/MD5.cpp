/*
 * Computes the MD5 digest of bytes that may come in pieces, as 32 lower-case hex digits. Add cuts
 * the input into blocks and keeps an incomplete one in Rest; AddBlock runs a block through the
 * four rounds of Turn and adds the outcome to State. Finish pads the input through Add itself and
 * so has to be the last call; MD5String does it all for one text.
 */
#include "Lib_Base/Inc/MD5.h"

#include "Lib_Base/Inc/Format.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

namespace
{
constexpr int Shifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
// Which word of the block each step of a round takes.
constexpr int FirstWord[] = {0, 1, 5, 0}, WordStep[] = {1, 5, 3, 7};

const std::array<uint32_t, 64> Sines = []
{
    std::array<uint32_t, 64> sines;
    for (int i = 0; i < 64; ++i)
    {
        sines[i] = uint32_t(std::floor(std::fabs(std::sin(i + 1.0)) * 4294967296.0));
    }
    return sines;
}();

template <int Round>
uint32_t Mix(uint32_t b, uint32_t c, uint32_t d)
{
    switch (Round)
    {
    case 0: return d ^ (b & (c ^ d));
    case 1: return c ^ (d & (b ^ c));
    case 2: return b ^ c ^ d;
    default: return c ^ (b | ~d);
    }
}

template <int Round>
void Turn(std::array<uint32_t, 4>& state, const std::array<uint32_t, 16>& words)
{
    auto [a, b, c, d] = state;
#pragma GCC unroll 16
    for (int i = 0; i < 16; ++i)
    {
        // Round 1 takes words 1, 6, 11, 0 and so on; as the step widths are odd, a round meets
        // each of the 16 words once.
        const uint32_t word = words[(FirstWord[Round] + i * WordStep[Round]) % 16];
        const uint32_t sum = a + Mix<Round>(b, c, d) + Sines[Round * 16 + i] + word;
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, Shifts[Round][i % 4]);
    }
    state = {a, b, c, d};
}
}

MD5::~MD5()
{
    // A plain memset of an object about to die could be optimised away.
    explicit_bzero(this, sizeof *this);
}

void MD5::AddBlock(const char* block)
{
    std::array<uint32_t, 16> words;
    // MD5 reads little-endian words, so this copy counts on a machine of that byte order.
    std::memcpy(words.data(), block, BlockSize);
    std::array<uint32_t, 4> turned = State;
    Turn<0>(turned, words);
    Turn<1>(turned, words);
    Turn<2>(turned, words);
    Turn<3>(turned, words);
    std::ranges::transform(State, turned, State.begin(), std::plus());
    explicit_bzero(words.data(), sizeof words);
}

void MD5::Add(std::string_view bytes)
{
    const size_t held = Size % BlockSize;
    Size += bytes.size();
    if (held != 0)
    {
        const size_t count = bytes.copy(Rest.data() + held, BlockSize - held);
        bytes.remove_prefix(count);
        if (held + count < BlockSize)
        {
            return;
        }
        AddBlock(Rest.data());
    }
    for (; bytes.size() >= BlockSize; bytes.remove_prefix(BlockSize))
    {
        AddBlock(bytes.data());
    }
    bytes.copy(Rest.data(), bytes.size());
}

std::string MD5::Finish()
{
    // Taken before the padding, which Add counts into Size too.
    const uint64_t bits = Size * 8;
    // Leaves room for the 8 bytes of the length: after 3 bytes come 53, after 56 a full 64, and
    // never none, so end[0] exists.
    std::string end(BlockSize - (Size + sizeof bits) % BlockSize, '\0');
    end[0] = '\x80';
    Add(end);
    Add({reinterpret_cast<const char*>(&bits), sizeof bits});

    std::string digits;
    for (uint32_t word : State)
    {
        for (int shift = 0; shift < 32; shift += 8)
        {
            digits += Format("%02x", word >> shift & 0xFF);
        }
    }
    return digits;
}

std::string MD5String(std::string_view bytes)
{
    MD5 digest;
    digest.Add(bytes);
    return digest.Finish();
}
