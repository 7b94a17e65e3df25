#pragma once

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

// Appends little-endian values without padding, as records on the wire and binary files hold them.
class ByteWriter
{
public:
    template <typename T>
        requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
    void Write(T value)
    {
        static_assert(std::endian::native == std::endian::little);
        Append(&value, sizeof(T));
    }

    void WriteBytes(std::span<const std::byte> bytes) { Append(bytes.data(), bytes.size()); }

    // A field of exactly `units` units, filled up with zeros. A longer text is cut so that a zero always ends it.
    void WriteText8(std::string_view text, size_t units) { WriteText(text, units); }
    void WriteText16(std::u16string_view text, size_t units) { WriteText(text, units); }

    void WriteZeros(size_t count) { Bytes.resize(Bytes.size() + count); }

    // Replaces a value that stands already, as a size that is known only at the end.
    template <typename T>
        requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
    void Overwrite(size_t position, T value)
    {
        std::memcpy(&Bytes.at(position + sizeof(T) - 1) - (sizeof(T) - 1), &value, sizeof(T));
    }

    size_t GetSize() const { return Bytes.size(); }
    std::span<const std::byte> GetData() const { return Bytes; }
    std::vector<std::byte> Take() { return std::move(Bytes); }

private:
    template <typename Unit>
    void WriteText(std::basic_string_view<Unit> text, size_t units)
    {
        size_t count = units == 0 ? 0 : std::min(text.size(), units - 1);
        Append(text.data(), count * sizeof(Unit));
        WriteZeros((units - count) * sizeof(Unit));
    }

    void Append(const void* source, size_t size)
    {
        const auto* bytes = static_cast<const std::byte*>(source);
        Bytes.insert(Bytes.end(), bytes, bytes + size);
    }

    std::vector<std::byte> Bytes;
};
