#include "practice/formats/DdsFile.h"

#include "practice/formats/BlockCompression.h"
#include "practice/formats/FileWriter.h"

#include <algorithm>
#include <bit>
#include <glm/common.hpp>
#include <glm/exponential.hpp>
#include <glm/vec3.hpp>

namespace
{
constexpr size_t HeadSize = 128;

// The next smaller level. Light adds up, and the values are about its square roots; transparent pixels give no colour.
PracticeImage Halve(const PracticeImage& image)
{
    PracticeImage half(std::max(image.Width / 2, 1u), std::max(image.Height / 2, 1u));
    for (uint32_t y = 0; y < half.Height; ++y)
    {
        for (uint32_t x = 0; x < half.Width; ++x)
        {
            glm::vec3 light(0.0f), hidden(0.0f);
            float alpha = 0;
            for (uint32_t i = 0; i < 4; ++i)
            {
                const glm::vec4& pixel =
                    image.At(std::min(2 * x + i % 2, image.Width - 1), std::min(2 * y + i / 2, image.Height - 1));
                glm::vec3 square = glm::vec3(pixel) * glm::vec3(pixel);
                light += square * pixel.a;
                hidden += square;
                alpha += pixel.a;
            }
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
        block[i] = image.At(std::min(left + i % 4, image.Width - 1), std::min(top + i / 4, image.Height - 1));
    }
    return block;
}

void WriteLevel(PracticeFileWriter& file, const PracticeImage& image, DdsFormat format)
{
    for (uint32_t top = 0; top < image.Height; top += 4)
    {
        for (uint32_t left = 0; left < image.Width; left += 4)
        {
            PixelBlock block = TakeBlock(image, left, top);
            if (format != DdsFormat::Dxt1)
            {
                file.WriteBytes(format == DdsFormat::Dxt3 ? CompressAlphaSteps(block) : CompressAlphaRamp(block));
            }
            else
            {
                std::ranges::for_each(block, [](glm::vec4& pixel) { pixel.a = 1; });
            }
            file.WriteBytes(CompressColours(block));
        }
    }
}

void WriteHead(PracticeFileWriter& file, const PracticeImage& image, DdsFormat format, uint32_t levels)
{
    constexpr uint32_t hasSizesFormatAndLevels = 0xA1007;
    constexpr uint32_t hasCode = 4;
    constexpr uint32_t isTextureWithLevels = 0x401008;
    constexpr std::string_view codes[] = {"DXT1", "DXT3", "DXT5"};

    uint32_t blocks = (image.Width + 3) / 4 * ((image.Height + 3) / 4);
    const std::pair<size_t, uint32_t> fields[] = {
        {4, HeadSize - 4},
        {8, hasSizesFormatAndLevels},
        {12, image.Height},
        {16, image.Width},
        {20, blocks * (format == DdsFormat::Dxt1 ? 8 : 16)},
        {28, levels},
        {76, 32},
        {80, hasCode},
        {108, isTextureWithLevels},
    };
    for (auto [position, value] : fields)
    {
        file.Overwrite(position, value);
    }
    for (size_t i = 0; i < 4; ++i)
    {
        file.Overwrite(i, "DDS "[i]);
        file.Overwrite(84 + i, codes[size_t(format)][i]);
    }
}
}

std::string MakeDdsFile(const PracticeImage& image, DdsFormat format, bool forAlphaTest, uint32_t mostLevels)
{
    uint32_t levels = std::min(uint32_t(std::bit_width(std::max(image.Width, image.Height))), mostLevels);
    PracticeFileWriter file(HeadSize);
    WriteHead(file, image, format, levels);
    WriteLevel(file, image, format);

    float coverage = forAlphaTest ? GetCoverage(image, 1) : 0;
    PracticeImage level = image;
    while (--levels > 0)
    {
        level = Halve(level);
        PracticeImage shown = level;
        if (forAlphaTest)
        {
            KeepCoverage(shown, coverage);
        }
        WriteLevel(file, shown, format);
    }
    return file.Finish();
}
