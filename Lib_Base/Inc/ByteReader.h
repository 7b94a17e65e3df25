#pragma once

#include <algorithm>
#include <bit>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <type_traits>

// Reads little-endian values from bytes that came from outside. A read past the end gives zero and marks the
// reader as failed for good: read everything, ask Ok() once, then use the values.
class ByteReader
{
public:
    explicit ByteReader(std::span<const std::byte> bytes, size_t position = 0) : Bytes(bytes), Position(position)
    {
        Failed = position > bytes.size();
    }

    template <typename T>
        requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
    T Read()
    {
        static_assert(std::endian::native == std::endian::little);
        if constexpr (std::is_same_v<T, bool>)
        {
            return Read<uint8_t>() != 0; // a bool with another value would be both true and false
        }
        T value{};
        if (const std::byte* source = Take(sizeof(T)))
        {
            std::memcpy(&value, source, sizeof(T));
        }
        return value;
    }

    // One after the other, each as its type has it.
    template <typename... Fields>
    void ReadAll(Fields&... fields)
    {
        ((fields = Read<Fields>()), ...);
    }

    // Fills a whole array of plain values; left as it is when the bytes do not suffice.
    template <typename T>
        requires std::is_trivially_copyable_v<T>
    void ReadInto(std::span<T> values)
    {
        if (const std::byte* source = Take(values.size_bytes()); source && !values.empty())
        {
            std::memcpy(values.data(), source, values.size_bytes());
        }
    }

    // A part of the bytes themselves, valid as long as they are.
    std::span<const std::byte> ReadBytes(size_t count)
    {
        const std::byte* source = Take(count);
        return source ? std::span(source, count) : std::span<const std::byte>();
    }

    // A field of `units` bytes; the text ends at the first zero.
    std::string ReadText8(size_t units) { return ReadText<char>(units); }

    // Up to the next zero, which must be there.
    std::string ReadText8()
    {
        std::span<const std::byte> rest = Bytes.subspan(Bytes.size() - Left());
        size_t length = size_t(std::find(rest.begin(), rest.end(), std::byte()) - rest.begin());
        std::string text = ReadText8(length);
        Skip(1);
        return text;
    }

    // A field of `units` UTF-16 units; the text ends at the first zero.
    std::u16string ReadText16(size_t units) { return ReadText<char16_t>(units); }

    void Skip(size_t count) { Take(count); }

    // Positions count from the start of the record or file.
    void Seek(size_t position)
    {
        if (position > Bytes.size())
        {
            Fail();
            return;
        }
        Position = position;
    }

    // For a value that cannot be: the bytes are as damaged as if some were missing.
    void Reject() { Failed = true; }

    size_t GetPosition() const { return Position; }
    size_t Left() const { return Failed ? 0 : Bytes.size() - Position; }
    bool Ok() const { return !Failed; }

private:
    template <typename Unit>
    std::basic_string<Unit> ReadText(size_t units)
    {
        std::basic_string<Unit> text;
        if (const std::byte* source = units <= Left() / sizeof(Unit) ? Take(units * sizeof(Unit)) : Fail())
        {
            text.resize(units);
            std::memcpy(text.data(), source, units * sizeof(Unit));
            text.resize(std::min(text.find(Unit()), units));
        }
        return text;
    }

    const std::byte* Take(size_t count)
    {
        if (count > Left())
        {
            return Fail();
        }
        const std::byte* at = Bytes.data() + Position;
        Position += count;
        return at;
    }

    const std::byte* Fail()
    {
        Failed = true;
        return nullptr;
    }

    std::span<const std::byte> Bytes;
    size_t Position;
    bool Failed = false;
};
