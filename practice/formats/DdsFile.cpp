/*
 * Builds a DDS texture: the head first, then the levels from the largest to the smallest, without
 * gaps. Each level is halved from the one before it and written either in compressed 4 x 4 blocks
 * or texel by texel. The table TexelFormats describes a format in the head and also steers how
 * WriteTexel packs it, so both stay in step. Its entries are found by the value of DdsFormat, and
 * a new format needs its place in both lists.
 */
#include "practice/formats/DdsFile.h"

#include "practice/formats/BlockCompression.h"
#include "practice/formats/FileWriter.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <glm/common.hpp>
#include <glm/exponential.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/packing.hpp>
#include <glm/vec3.hpp>

namespace
{
// The four letters "DDS " and the 124 bytes of the header proper.
constexpr size_t HeadSize = 128;

// The next smaller level. Light adds up, and the values are about its square roots; transparent pixels give no colour.
PracticeImage Halve(const PracticeImage& image)
{
    // A side never gets shorter than 1. An odd side is rounded down, so of 5 columns the last one
    // is not read.
    PracticeImage half(std::max(image.Width / 2, 1u), std::max(image.Height / 2, 1u));
    for (uint32_t y = 0; y < half.Height; ++y)
    {
        for (uint32_t x = 0; x < half.Width; ++x)
        {
            glm::vec3 light(0.0f), hidden(0.0f);
            float alpha = 0;
            for (uint32_t i = 0; i < 4; ++i)
            {
                // The limits matter when a side is already 1: the same column or row is then read
                // twice.
                const glm::vec4& pixel =
                    image.At(std::min(2 * x + i % 2, image.Width - 1), std::min(2 * y + i / 2, image.Height - 1));
                glm::vec3 square = glm::vec3(pixel) * glm::vec3(pixel);
                light += square * pixel.a;
                hidden += square;
                alpha += pixel.a;
            }
            // If one pixel is white and opaque and the other three are black and transparent, the
            // result is white with an alpha of 0.25, not a dark grey. Where all four are
            // transparent, the plain mean keeps a colour and avoids a division by zero.
            half.At(x, y) = glm::vec4(glm::sqrt(alpha > 0 ? light / alpha : hidden / 4.0f), alpha / 4);
        }
    }
    return half;
}

// The share of pixels that the game's alpha test lets through.
float GetCoverage(const PracticeImage& image, float scale)
{
    auto passes = [scale](const glm::vec4& pixel) { return pixel.a * scale >= AlphaTestLimit; };
    return float(std::ranges::count_if(image.Pixels, passes)) / float(image.Pixels.size());
}

// Without this, what is cut out by the alpha test grows with the distance.
void KeepCoverage(PracticeImage& level, float coverage)
{
    // More scale never lets fewer pixels through, so the scale can be found by bisection. Twelve
    // steps narrow the range from 4 to about 0.001. The upper end is used below, because it is the
    // one that reached the wanted share, unless even scales near 4 were too small.
    float low = 0, high = 4;
    for (int i = 0; i < 12; ++i)
    {
        float middle = (low + high) / 2;
        (GetCoverage(level, middle) < coverage ? low : high) = middle;
    }
    for (glm::vec4& pixel : level.Pixels)
    {
        pixel.a = std::min(pixel.a * high, 1.0f);
    }
}

PixelBlock TakeBlock(const PracticeImage& image, uint32_t left, uint32_t top)
{
    PixelBlock block;
    for (uint32_t i = 0; i < block.size(); ++i)
    {
        // Past the right and lower edge the last column and row repeat. This fills the blocks of
        // levels smaller than 4 x 4 and of sides that are no multiple of 4.
        block[i] = image.At(std::min(left + i % 4, image.Width - 1), std::min(top + i / 4, image.Height - 1));
    }
    return block;
}

void WriteBlocks(PracticeFileWriter& file, const PracticeImage& image, DdsFormat format)
{
    for (uint32_t top = 0; top < image.Height; top += 4)
    {
        for (uint32_t left = 0; left < image.Width; left += 4)
        {
            PixelBlock block = TakeBlock(image, left, top);
            if (format != DdsFormat::Dxt1)
            {
                // The alpha half of a block stands before its colours, which makes 16 bytes
                // instead of the 8 of DXT1.
                file.WriteBytes(format == DdsFormat::Dxt3 ? CompressAlphaSteps(block) : CompressAlphaRamp(block));
            }
            else
            {
                // The colours are weighted by alpha, but DXT1 shows each pixel as opaque here, so
                // each has to count in full.
                std::ranges::for_each(block, [](glm::vec4& pixel) { pixel.a = 1; });
            }
            file.WriteBytes(CompressColours(block));
        }
    }
}

// What a file says about a format: a code, or the bits that the channels of a texel take.
struct TexelFormat
{
    enum Flags : uint32_t
    {
        HasAlpha = 0x1,
        Alpha = 0x2,
        Code = 0x4,
        Rgb = 0x40,
        Luminance = 0x20000
    };

    // Number is used with the flag Code, and Bits and Masks without it.
    uint32_t Kind, Number, Bits = 0;
    std::array<uint32_t, 4> Masks = {}; // red or luminance, green, blue, alpha
};

// The first letter lies in the lowest byte, so that the file reads "DXT1" in this order:
// 0x31545844.
constexpr uint32_t Dxt(char number)
{
    return 'D' | 'X' << 8 | 'T' << 16 | uint32_t(number) << 24;
}

// In the order of DdsFormat
constexpr TexelFormat TexelFormats[] = {
    {TexelFormat::Code, Dxt('1')},
    {TexelFormat::Code, Dxt('3')},
    {TexelFormat::Code, Dxt('5')},
    {TexelFormat::Luminance, 0, 8, {0xFF}},
    {TexelFormat::Luminance, 0, 16, {0xFFFF}},
    {TexelFormat::Alpha, 0, 8, {0, 0, 0, 0xFF}},
    {TexelFormat::Luminance | TexelFormat::HasAlpha, 0, 8, {0x0F, 0, 0, 0xF0}},
    {TexelFormat::Luminance | TexelFormat::HasAlpha, 0, 16, {0xFF, 0, 0, 0xFF00}},
    {TexelFormat::Rgb, 0, 16, {0xF800, 0x07E0, 0x001F}},
    {TexelFormat::Rgb | TexelFormat::HasAlpha, 0, 16, {0x0F00, 0x00F0, 0x000F, 0xF000}},
    {TexelFormat::Rgb | TexelFormat::HasAlpha, 0, 16, {0x7C00, 0x03E0, 0x001F, 0x8000}},
    {TexelFormat::Rgb, 0, 24, {0xFF0000, 0xFF00, 0xFF}},
    {TexelFormat::Rgb | TexelFormat::HasAlpha, 0, 32, {0xFF0000, 0xFF00, 0xFF, 0xFF000000}},
    {TexelFormat::Rgb | TexelFormat::HasAlpha, 0, 32, {0xFF, 0xFF00, 0xFF0000, 0xFF000000}},
    {TexelFormat::Rgb | TexelFormat::HasAlpha, 0, 32, {0x3FF00000, 0xFFC00, 0x3FF, 0xC0000000}},
    {TexelFormat::Rgb | TexelFormat::HasAlpha, 0, 32, {0x3FF, 0xFFC00, 0x3FF00000, 0xC0000000}},
    {TexelFormat::Rgb, 0, 32, {0xFF0000, 0xFF00, 0xFF}},
    {TexelFormat::Rgb, 0, 32, {0xFF, 0xFF00, 0xFF0000}},
    {TexelFormat::Rgb, 0, 8, {0xE0, 0x1C, 0x03}},
    {TexelFormat::Code, 36},
    {TexelFormat::Code, 111},
    {TexelFormat::Code, 113},
    {TexelFormat::Code, 114},
    {TexelFormat::Code, 116},
};

void WriteTexel(PracticeFileWriter& file, glm::vec4 pixel, const TexelFormat& format)
{
    if (format.Kind & TexelFormat::Luminance)
    {
        // The weights add up to 1, so white stays at 1. Green and blue may keep their values, as
        // their masks are empty in these formats.
        pixel.r = glm::dot(glm::vec3(pixel), glm::vec3(0.299f, 0.587f, 0.114f));
    }
    uint32_t texel = 0;
    for (int i = 0; i < 4; ++i)
    {
        // An empty mask has 32 trailing zeros. The remainder turns that into 0, since shifting by
        // 32 bits is undefined, and the channel then adds nothing.
        int shift = std::countr_zero(format.Masks[size_t(i)]) % 32;
        // The shifted mask is the channel's largest value. Green in R5G6B5 has the mask 0x07E0, so
        // shift 5 and at most 63: 0.5 gives 31.5, rounded to 32, stored as 0x0400. Channels have
        // to lie between 0 and 1, or they spill into their neighbours' bits.
        texel |= uint32_t(std::lround(pixel[i] * float(format.Masks[size_t(i)] >> shift))) << shift;
    }
    // Takes the low bytes of the texel, which come first in memory on a little-endian machine.
    file.WriteBytes(std::as_bytes(std::span(&texel, 1)).first(format.Bits / 8));
}

void WriteLevel(PracticeFileWriter& file, const PracticeImage& image, DdsFormat format)
{
    // Relies on the three block formats standing first in DdsFormat.
    if (format <= DdsFormat::Dxt5)
    {
        return WriteBlocks(file, image, format);
    }
    for (const glm::vec4& pixel : image.Pixels)
    {
        switch (format)
        {
        case DdsFormat::A16B16G16R16: file.Write(glm::packUnorm4x16(pixel)); break;
        // The formats with a single float take the red channel as it is, while L8 and L16 take the
        // brightness.
        case DdsFormat::R16F: file.Write(glm::packHalf1x16(pixel.r)); break;
        case DdsFormat::A16B16G16R16F: file.Write(glm::packHalf4x16(pixel)); break;
        case DdsFormat::R32F: file.Write(pixel.r); break;
        case DdsFormat::A32B32G32R32F: file.WriteBytes(std::as_bytes(std::span(&pixel, 1))); break;
        default: WriteTexel(file, pixel, TexelFormats[size_t(format)]);
        }
    }
}

void WriteHead(PracticeFileWriter& file, const PracticeImage& image, DdsFormat format, uint32_t levels)
{
    constexpr uint32_t hasSizesFormatAndLevels = 0x21007;
    constexpr uint32_t isTextureWithLevels = 0x401008;

    const TexelFormat& texels = TexelFormats[size_t(format)];
    // Positions count from the start of the file, including its four letters. What is not named
    // here keeps the zeros that the writer began with.
    const std::pair<size_t, uint32_t> fields[] = {
        {4, HeadSize - 4},      {8, hasSizesFormatAndLevels},
        {12, image.Height},     {16, image.Width},
        {28, levels},           {76, 32},
        {80, texels.Kind},      {84, texels.Number},
        {88, texels.Bits},      {92, texels.Masks[0]},
        {96, texels.Masks[1]},  {100, texels.Masks[2]},
        {104, texels.Masks[3]}, {108, isTextureWithLevels},
    };
    for (auto [position, value] : fields)
    {
        file.Overwrite(position, value);
    }
    // Letter by letter, so that the zero at the end of the text does not get into the next field.
    for (size_t i = 0; i < 4; ++i)
    {
        file.Overwrite(i, "DDS "[i]);
    }
}
}

std::string MakeDdsFile(const PracticeImage& image, DdsFormat format, bool forAlphaTest, uint32_t mostLevels)
{
    // The longer side decides: 300 x 100 has 9 levels, as 300 is halved eight times until it is 1.
    // The shorter side stays at 1 meanwhile.
    uint32_t levels = std::min(uint32_t(std::bit_width(std::max(image.Width, image.Height))), mostLevels);
    PracticeFileWriter file(HeadSize);
    WriteHead(file, image, format, levels);
    WriteLevel(file, image, format);

    float coverage = forAlphaTest ? GetCoverage(image, 1) : 0;
    PracticeImage level = image;
    // The first level is already written, so a count of 1 ends here at once.
    while (--levels > 0)
    {
        level = Halve(level);
        // Only the copy gets its alpha scaled. The next level is halved from the unscaled one, or
        // the corrections would pile up from level to level.
        PracticeImage shown = level;
        if (forAlphaTest)
        {
            KeepCoverage(shown, coverage);
        }
        WriteLevel(file, shown, format);
    }
    return file.Finish();
}
