#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

// The MD5 digest (RFC 1321) of the bytes as 32 lower-case hexadecimal digits.
std::string MD5String(std::string_view bytes);

// The same for bytes that come in pieces. Nothing of them stays behind: they may be a password.
class MD5
{
public:
    ~MD5();

    void Add(std::string_view bytes);
    // Once, after the last piece.
    std::string Finish();

private:
    static constexpr size_t BlockSize = 64;

    void AddBlock(const char* block);

    std::array<uint32_t, 4> State{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    std::array<char, BlockSize> Rest{}; // what does not fill a block yet
    uint64_t Size = 0;
};
