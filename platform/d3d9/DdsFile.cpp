/*
 * Turns the bytes of a DDS file into a DdsFile and back. Both directions search the table
 * KnownFormats: reading looks for the channel masks or code found in the file, writing for the
 * D3DFORMAT. For the first search to match, ReadPixelFormat clears the words that do not count
 * before they are compared. The header is followed by the texels of each level, the largest first,
 * without gaps. Reading copies no texels, so the bytes must outlive the picture; ReadTextureFile
 * keeps the two together.
 */
#include "platform/d3d9/DdsFile.h"

#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "Lib_Base/Inc/Log.h"
#include "platform/d3d9/TextureFormat.h"
#include "platform/Files.h"

#include <algorithm>

namespace
{
// The first letter goes to the lowest byte, so a little-endian word spells the text in the file:
// "DXT1" gives 0x31545844. The array of five takes a literal of four letters and its closing zero.
constexpr uint32_t FourCc(const char (&text)[5])
{
    return uint32_t(text[0]) | uint32_t(text[1]) << 8 | uint32_t(text[2]) << 16 | uint32_t(text[3]) << 24;
}
constexpr uint32_t Magic = FourCc("DDS ");
// Bound for either side of a picture, tested before sizes are computed from what the header
// claims.
constexpr uint32_t LargestSize = 16384;

enum HeaderFlags : uint32_t
{
    HasCaps = 0x1,
    HasHeight = 0x2,
    HasWidth = 0x4,
    HasPitch = 0x8,
    HasPixelFormat = 0x1000,
    HasLevelCount = 0x20000,
    HasLinearSize = 0x80000
};

enum Caps : uint32_t
{
    IsComplex = 0x8,
    IsTexture = 0x1000,
    HasLevels = 0x400000
};
constexpr uint32_t CubeOrVolume = 0x200 | 0x200000; // in the second word of the caps

// How a file names the format of its texels: by a code, or by the bits that each channel takes. Luminance is red alone.
struct PixelFormat
{
    enum Flags : uint32_t
    {
        HasAlpha = 0x1,
        IsAlpha = 0x2,
        IsCode = 0x4,
        IsRgb = 0x40,
        IsLuminance = 0x20000
    };
    static constexpr uint32_t Size = 32; // with two words of its own

    uint32_t Code = 0, Bits = 0, Red = 0, Green = 0, Blue = 0, Alpha = 0;

    // Compares all six words, so a word that means nothing for a format must be zero on both
    // sides.
    bool operator==(const PixelFormat&) const = default;

    // Works the flags out from the masks. A code wins; without one, red alone is luminance, red
    // with green is colour, and no red is alpha alone. A8L8 has red and alpha but no green, which
    // gives 0x20001.
    uint32_t GetFlags() const
    {
        uint32_t colour = (Green ? IsRgb : IsLuminance) | (Alpha ? HasAlpha : 0u);
        return Code ? uint32_t(IsCode) : Red ? colour : uint32_t(IsAlpha);
    }
};

struct KnownFormat
{
    D3DFORMAT Format;
    PixelFormat InFile;
};
// The search takes the first match, so no two entries may have equal words in the file. Each
// format here must also be known to FindTextureFormat, whose answer is used without a test for
// null.
constexpr KnownFormat KnownFormats[] = {
    {D3DFMT_L8, {0, 8, 0xFF}},
    {D3DFMT_L16, {0, 16, 0xFFFF}},
    {D3DFMT_A8, {0, 8, 0, 0, 0, 0xFF}},
    {D3DFMT_A4L4, {0, 8, 0x0F, 0, 0, 0xF0}},
    {D3DFMT_A8L8, {0, 16, 0x00FF, 0, 0, 0xFF00}},
    {D3DFMT_R5G6B5, {0, 16, 0xF800, 0x07E0, 0x001F}},
    {D3DFMT_A4R4G4B4, {0, 16, 0x0F00, 0x00F0, 0x000F, 0xF000}},
    {D3DFMT_A1R5G5B5, {0, 16, 0x7C00, 0x03E0, 0x001F, 0x8000}},
    {D3DFMT_R8G8B8, {0, 24, 0xFF0000, 0xFF00, 0xFF}},
    {D3DFMT_A8R8G8B8, {0, 32, 0xFF0000, 0xFF00, 0xFF, 0xFF000000}},
    {D3DFMT_A8B8G8R8, {0, 32, 0xFF, 0xFF00, 0xFF0000, 0xFF000000}},
    {D3DFMT_A2R10G10B10, {0, 32, 0x3FF00000, 0xFFC00, 0x3FF, 0xC0000000}},
    {D3DFMT_A2B10G10R10, {0, 32, 0x3FF, 0xFFC00, 0x3FF00000, 0xC0000000}},
    {D3DFMT_DXT1, {FourCc("DXT1")}},
    {D3DFMT_DXT2, {FourCc("DXT2")}},
    {D3DFMT_DXT3, {FourCc("DXT3")}},
    {D3DFMT_DXT4, {FourCc("DXT4")}},
    {D3DFMT_DXT5, {FourCc("DXT5")}},
    {D3DFMT_A16B16G16R16F, {113}},
    {D3DFMT_A32B32G32R32F, {116}},
    {D3DFMT_X8R8G8B8, {0, 32, 0xFF0000, 0xFF00, 0xFF}},
    {D3DFMT_X8B8G8R8, {0, 32, 0xFF, 0xFF00, 0xFF0000}},
    {D3DFMT_A16B16G16R16, {36}},
    {D3DFMT_R3G3B2, {0, 8, 0xE0, 0x1C, 0x03}},
    {D3DFMT_R16F, {111}},
    {D3DFMT_R32F, {114}},
};

// Writers fill the words that do not count for a format as they like.
PixelFormat ReadPixelFormat(ByteReader& reader)
{
    reader.Skip(sizeof(uint32_t));
    auto flags = reader.Read<uint32_t>();
    PixelFormat format{};
    for (uint32_t* word : {&format.Code, &format.Bits, &format.Red, &format.Green, &format.Blue, &format.Alpha})
    {
        *word = reader.Read<uint32_t>();
    }
    // No flags at all count as a code, too. Only the code is kept, so masks or a bit count beside
    // it cannot spoil the comparison.
    if (flags & PixelFormat::IsCode || flags == 0)
    {
        return {format.Code};
    }
    format.Code = 0;
    // The alpha mask counts only when a flag says so: 32 bits with the mask 0xFF000000 but neither
    // alpha flag become X8R8G8B8, not A8R8G8B8.
    format.Alpha = flags & (PixelFormat::HasAlpha | PixelFormat::IsAlpha) ? format.Alpha : 0;
    if (flags & PixelFormat::IsAlpha)
    {
        format.Red = 0;
    }
    // Grey may be written with the same mask in all three channels. Eight bits with 0xFF three
    // times become {0, 8, 0xFF}, which is L8.
    if (!(flags & PixelFormat::IsRgb) || format.Red == format.Green)
    {
        format.Green = format.Blue = 0;
    }
    return format;
}

struct Header
{
    static constexpr uint32_t Size = 124;
    static constexpr size_t UnusedWords = 11;

    uint32_t Height, Width, LevelCount, MoreCaps;
    PixelFormat Format;
};

// Reads 128 bytes in their fixed order, the magic word and the 124 of the header, and judges them
// only at the end. Every skip matters, since a wrong one shifts all later words.
std::optional<Header> ReadHeader(ByteReader& reader)
{
    Header header{};
    bool known = reader.Read<uint32_t>() == Magic;
    reader.Skip(2 * sizeof(uint32_t)); // its size and the flags: some writers forget them
    header.Height = reader.Read<uint32_t>();
    header.Width = reader.Read<uint32_t>();
    reader.Skip(2 * sizeof(uint32_t)); // pitch and depth
    header.LevelCount = reader.Read<uint32_t>();
    reader.Skip(Header::UnusedWords * sizeof(uint32_t));
    header.Format = ReadPixelFormat(reader);
    reader.Skip(sizeof(uint32_t));
    header.MoreCaps = reader.Read<uint32_t>();
    reader.Skip(3 * sizeof(uint32_t));
    return known && reader.Ok() ? std::optional(header) : std::nullopt;
}

// Zero sides are refused before the length of the chain is asked for. The limit on levels also
// keeps the shifts in Read small.
bool IsSizePossible(uint32_t width, uint32_t height, uint32_t levels)
{
    return width != 0 && height != 0 && std::max(width, height) <= LargestSize && levels <= FullChainOf(width, height);
}
}

std::optional<DdsFile> DdsFile::Read(std::span<const std::byte> bytes)
{
    ByteReader reader(bytes);
    std::optional<Header> header = ReadHeader(reader);
    if (!header || (header->MoreCaps & CubeOrVolume))
    {
        return std::nullopt;
    }
    const auto* known = std::ranges::find(KnownFormats, header->Format, &KnownFormat::InFile);
    // A count of 0 still means one picture.
    uint32_t levels = std::max(header->LevelCount, 1u);
    if (known == std::end(KnownFormats) || !IsSizePossible(header->Width, header->Height, levels))
    {
        return std::nullopt;
    }
    DdsFile file{header->Width, header->Height, known->Format, {}};
    const TextureFormat& format = *FindTextureFormat(known->Format);
    for (uint32_t level = 0; level < levels; ++level)
    {
        // Each side halves until it is 1 and stays there: level 7 of 256 by 64 is 2 by 1.
        size_t size = format.Bytes(std::max(file.Width >> level, 1u), std::max(file.Height >> level, 1u));
        file.Levels.push_back(reader.ReadBytes(size));
    }
    // A file that ends within a level gives nothing; bytes after the last level are ignored.
    return reader.Ok() ? std::optional(std::move(file)) : std::nullopt;
}

std::optional<std::vector<std::byte>> DdsFile::Write() const
{
    const auto* known = std::ranges::find(KnownFormats, Format, &KnownFormat::Format);
    if (known == std::end(KnownFormats))
    {
        return std::nullopt;
    }
    const TextureFormat& format = *FindTextureFormat(Format);
    bool compressed = format.IsCompressed();
    ByteWriter writer;
    writer.Write(Magic);
    writer.Write(Header::Size);
    writer.Write(HasCaps | HasHeight | HasWidth | HasPixelFormat | HasLevelCount |
                 (compressed ? HasLinearSize : HasPitch));
    writer.Write(Height);
    writer.Write(Width);
    // The size of the whole first level for blocks, otherwise of one row: 1024 for A8R8G8B8 that
    // is 256 wide.
    writer.Write(uint32_t(compressed ? format.Bytes(Width, Height) : format.RowBytes(Width)));
    writer.Write(uint32_t(0)); // depth
    writer.Write(uint32_t(Levels.size()));
    writer.WriteZeros(Header::UnusedWords * sizeof(uint32_t));
    const PixelFormat& texels = known->InFile;
    for (uint32_t word : {PixelFormat::Size, texels.GetFlags(), texels.Code, texels.Bits, texels.Red, texels.Green,
                          texels.Blue, texels.Alpha})
    {
        writer.Write(word);
    }
    // 0x401008 with lower levels, 0x1000 for a single one.
    writer.Write(uint32_t(Levels.size() > 1 ? IsTexture | IsComplex | HasLevels : IsTexture));
    // The first of these is the word that Read tests for cubes and volumes.
    writer.WriteZeros(4 * sizeof(uint32_t));
    for (std::span<const std::byte> level : Levels)
    {
        writer.WriteBytes(level);
    }
    return writer.Take();
}

TextureFile ReadTextureFile(const std::string& path)
{
    std::optional<std::vector<std::byte>> bytes = Files::Read(path);
    if (!bytes)
    {
        LogSys("no texture file %s", path.c_str());
        return {};
    }
    // The bytes reach their final place before they are parsed, because the levels point into
    // them. Copies of the result share them. A damaged file keeps its bytes but has no picture,
    // while a missing one has neither.
    TextureFile file{std::make_shared<const std::vector<std::byte>>(std::move(*bytes)), {}};
    file.Picture = DdsFile::Read(*file.Bytes);
    if (!file.Picture)
    {
        LogSys("%s is damaged or no DDS file", path.c_str());
    }
    return file;
}
