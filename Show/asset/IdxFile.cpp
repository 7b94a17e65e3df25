/*
 * Turns the bytes of a model file into an IdxFile. ReadIdxFile() takes the counts and sizes from
 * the head, then the scales, and cuts out one record for each part, which ReadPart() decodes. A
 * file that ends early gives nothing at all.
 */
#include "Show/asset/IdxFile.h"

#include "Lib_Base/Inc/ByteReader.h"
#include "platform/Text.h"

namespace
{
IdxFile::Part ReadPart(std::span<const std::byte> record)
{
    constexpr size_t wholeRecord = 208, nameSize = 64;
    std::array<std::byte, wholeRecord> bytes{}; // fields that a shorter one lacks are zero
    // A record of 196 bytes ends before the offset, which then stays zero; bytes after the 208th
    // are ignored.
    std::ranges::copy(record.first(std::min(record.size(), wholeRecord)), bytes.begin());
    ByteReader reader(bytes);
    IdxFile::Part part;
    part.Name = AnsiToUtf8(reader.ReadText8(nameSize));
    part.Parent = AnsiToUtf8(reader.ReadText8(nameSize));
    part.Mesh = AnsiToUtf8(reader.ReadText8(nameSize));
    // The sign is kept, so -1 becomes 0xFFFFFFFF.
    part.Bone = uint32_t(reader.Read<int16_t>());
    reader.Skip(2);
    reader.ReadInto(std::span(&part.Offset, 1));
    return part;
}
}

std::optional<IdxFile> ReadIdxFile(std::span<const std::byte> bytes)
{
    ByteReader reader(bytes, 16);
    const auto partCount = reader.Read<int16_t>();
    reader.Skip(2);
    const auto partSize = reader.Read<uint32_t>(), scalesSize = reader.Read<uint32_t>();
    reader.Skip(4);
    constexpr int16_t maxParts = 256; // they may hang in a chain, which is walked for each of them
    if (partCount > maxParts)
    {
        return {};
    }
    IdxFile file;
    const std::span<const std::byte> scales = reader.ReadBytes(scalesSize);
    std::ranges::copy(scales.first(std::min(scales.size(), sizeof(file.Scales))),
                      std::as_writable_bytes(std::span(file.Scales)).begin());
    // A negative count leaves the list empty.
    for (int i = 0; i < partCount && reader.Ok(); ++i)
    {
        file.Parts.push_back(ReadPart(reader.ReadBytes(partSize)));
    }
    return reader.Ok() ? std::optional(std::move(file)) : std::nullopt;
}
