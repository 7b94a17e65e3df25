#include "Show/asset/CursorFile.h"

#include "Lib_Base/Inc/ByteReader.h"

#include <cstdlib>
#include <numeric>
#include <string>
#include <tuple>

namespace
{
using Bytes = std::span<const std::byte>;

constexpr int32_t WantedSize = 32, LargestSize = 256;
constexpr size_t MostColours = 256, MostPictures = 256, MostSteps = 4096;
constexpr uint32_t TicksPerSecond = 60, LongestStep = 60 * TicksPerSecond;

// One size of a picture. A table of colours comes first, then the pixels, then a mask of those that are not seen.
struct Bitmap
{
    int32_t HotX, HotY, Width, Height;
    uint16_t Bits; // of a pixel
    uint32_t ColourCount;
    size_t Place;

    bool IsUsable() const
    {
        const bool isKnown = Bits == 1 || Bits == 4 || Bits == 8 || Bits == 24 || Bits == 32;
        return isKnown && 0 < Width && Width <= LargestSize && 0 < Height && Height <= LargestSize &&
               ColourCount <= MostColours;
    }
    auto GetRank() const { return std::tuple(std::abs(Width - WantedSize), -Bits); } // the best has the lowest
};

// The next one of the list at the start of the file. Nothing for one that is no plain bitmap.
std::optional<Bitmap> ReadBitmap(ByteReader& list, Bytes file)
{
    constexpr uint32_t headSize = 40;
    Bitmap bitmap;
    list.Skip(4);
    bitmap.HotX = list.Read<uint16_t>();
    bitmap.HotY = list.Read<uint16_t>();
    list.Skip(4);
    const auto place = list.Read<uint32_t>();
    ByteReader head(file, place);
    const bool isBitmap = head.Read<uint32_t>() == headSize;
    bitmap.Width = head.Read<int32_t>();
    bitmap.Height = head.Read<int32_t>() / 2; // the mask counts, too
    head.Skip(2);
    bitmap.Bits = head.Read<uint16_t>();
    const bool isPacked = head.Read<uint32_t>() != 0;
    head.Skip(12);
    bitmap.ColourCount = head.Read<uint32_t>();
    if (bitmap.ColourCount == 0 && bitmap.Bits <= 8)
    {
        bitmap.ColourCount = 1u << bitmap.Bits;
    }
    bitmap.Place = place + headSize;
    return head.Ok() && isBitmap && !isPacked && bitmap.IsUsable() ? std::optional(bitmap) : std::nullopt;
}

// The rows begin with the lowest one and end with whole words; in a byte, the highest bits come first.
std::vector<uint32_t> ReadPixels(ByteReader& reader, const Bitmap& bitmap, size_t bits)
{
    const size_t width = size_t(bitmap.Width), height = size_t(bitmap.Height);
    std::vector<uint32_t> pixels(width * height);
    for (size_t y = height; y-- > 0;)
    {
        const Bytes row = reader.ReadBytes((width * bits + 31) / 32 * 4);
        for (size_t x = 0; x < width && reader.Ok(); ++x)
        {
            uint32_t& pixel = pixels[y * width + x];
            std::memcpy(&pixel, &row[x * bits / 8], (bits + 7) / 8);
            pixel = bits < 8 ? pixel >> (8 - bits - x * bits % 8) & ((1u << bits) - 1) : pixel;
        }
    }
    return pixels;
}

std::optional<CursorShape::Picture> ReadPicture(Bytes file, const Bitmap& bitmap)
{
    ByteReader reader(file, bitmap.Place);
    std::vector<uint32_t> colours(MostColours);
    reader.ReadInto(std::span(colours).first(bitmap.ColourCount));
    std::vector<uint32_t> pixels = ReadPixels(reader, bitmap, bitmap.Bits);
    const std::vector<uint32_t> mask = ReadPixels(reader, bitmap, 1);
    const bool hasAlpha = bitmap.Bits == 32 && std::ranges::any_of(pixels, [](uint32_t pixel) { return pixel >> 24; });
    for (size_t i = 0; i < pixels.size() && !hasAlpha; ++i)
    {
        const uint32_t colour = (bitmap.Bits <= 8 ? colours[pixels[i]] : pixels[i]) & 0xFFFFFF;
        const bool inverts = mask[i] && colour != 0; // what is below it; black is seen nearly everywhere, too
        pixels[i] = inverts ? 0xFF000000 : mask[i] ? 0 : 0xFF000000 | colour;
    }
    if (!reader.Ok())
    {
        return {};
    }
    return CursorShape::Picture{bitmap.Width, bitmap.Height, std::min(bitmap.HotX, bitmap.Width - 1),
                                std::min(bitmap.HotY, bitmap.Height - 1), std::move(pixels)};
}

std::optional<CursorShape::Picture> ReadPicture(Bytes file)
{
    ByteReader list(file, 4);
    std::optional<Bitmap> best;
    for (auto left = list.Read<uint16_t>(); left > 0 && list.Ok(); --left)
    {
        const std::optional<Bitmap> bitmap = ReadBitmap(list, file);
        best = bitmap && (!best || bitmap->GetRank() < best->GetRank()) ? bitmap : best;
    }
    return best && list.Ok() ? ReadPicture(file, *best) : std::nullopt;
}

std::vector<uint32_t> ReadNumbers(Bytes part)
{
    std::vector<uint32_t> numbers(part.size() / sizeof(uint32_t));
    ByteReader(part).ReadInto(std::span(numbers));
    return numbers;
}

// The parts of an animated cursor, each with a name and a size. Times are in ticks.
struct Animation
{
    std::vector<CursorShape::Picture> Pictures;
    std::vector<uint32_t> Order, Times; // of the steps; without them, all pictures in turn and all alike
    uint32_t Time = 0;

    // False for a damaged picture, and for one too many.
    bool Take(std::string_view name, Bytes part)
    {
        if (name == "icon")
        {
            std::optional<CursorShape::Picture> picture = ReadPicture(part);
            if (!picture || Pictures.size() == MostPictures)
            {
                return false;
            }
            Pictures.push_back(std::move(*picture));
        }
        else if (name == "anih")
        {
            Time = ByteReader(part, 28).Read<uint32_t>();
        }
        else if (name == "rate")
        {
            Times = ReadNumbers(part);
        }
        else if (name == "seq ")
        {
            Order = ReadNumbers(part);
        }
        return true;
    }

    std::optional<CursorShape> Finish()
    {
        if (Order.empty())
        {
            Order.resize(Pictures.size());
            std::iota(Order.begin(), Order.end(), 0);
        }
        auto hasPicture = [this](uint32_t step) { return step < Pictures.size(); };
        if (Order.empty() || Order.size() > MostSteps || !std::ranges::all_of(Order, hasPicture))
        {
            return {};
        }
        CursorShape shape{std::move(Pictures), {}};
        for (size_t i = 0; i < Order.size(); ++i)
        {
            const uint32_t time = std::clamp(i < Times.size() ? Times[i] : Time, 1u, LongestStep);
            shape.Steps.push_back({Order[i], time * 1000 / TicksPerSecond});
        }
        return shape;
    }
};

std::optional<CursorShape> ReadAnimation(ByteReader& reader)
{
    Animation animation;
    while (reader.Left() > 0)
    {
        const std::string name = reader.ReadText8(4);
        const auto size = reader.Read<uint32_t>();
        if (name == "LIST")
        {
            reader.Skip(4); // its parts follow like all others
            continue;
        }
        const Bytes part = reader.ReadBytes(size);
        reader.Skip(size % 2);
        if (!animation.Take(name, part))
        {
            return {};
        }
    }
    return animation.Finish();
}
}

std::optional<CursorShape> ReadCursorFile(std::span<const std::byte> bytes)
{
    ByteReader head(bytes);
    if (head.ReadText8(4) == "RIFF")
    {
        head.Skip(8);
        return ReadAnimation(head);
    }
    std::optional<CursorShape::Picture> picture = ReadPicture(bytes);
    return picture ? std::optional(CursorShape{{std::move(*picture)}, {{0, 0}}}) : std::nullopt;
}
