/*
 * Packs blocks of 16 pixels into 8 bytes each, in the layouts of BC1 colours and of BC2 and BC3
 * alpha. For colours, FindEnds guesses two end colours, Encode rounds them and picks an index for
 * each pixel, and Refine derives better ends from those indices, as long as the error falls. Alpha
 * is stored either as 16 plain steps or as indices into a ramp between two ends, of which
 * CompressAlphaRamp tries two kinds. The three functions at the end share no state and can be
 * called in any order.
 */
#include "practice/formats/BlockCompression.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/mat3x3.hpp>
#include <glm/matrix.hpp>
#include <glm/vec3.hpp>

namespace
{
// The most rounds that CompressColours makes; it stops sooner when one brings no gain.
constexpr int Refinements = 3;

struct Colours
{
    std::array<glm::vec3, 16> Values;
    std::array<float, 16> Weights;
};

Colours TakeColours(const PixelBlock& pixels)
{
    Colours colours;
    for (size_t i = 0; i < pixels.size(); ++i)
    {
        colours.Values[i] = glm::clamp(glm::vec3(pixels[i]), 0.0f, 1.0f);
        // Pixels that are hardly seen hardly count. The lower bound keeps the sum of the weights
        // above zero, so that FindEnds can divide by it even when all are transparent.
        colours.Weights[i] = std::max(pixels[i].a, 0.001f);
    }
    return colours;
}

struct Ends
{
    glm::vec3 First;
    glm::vec3 Second;
};

// The ends of the colours along the direction in which they differ most.
Ends FindEnds(const Colours& colours)
{
    glm::vec3 mean(0.0f);
    float weight = 0;
    for (size_t i = 0; i < 16; ++i)
    {
        mean += colours.Values[i] * colours.Weights[i];
        weight += colours.Weights[i];
    }
    mean /= weight;

    // The weighted covariance of the colours. Multiplying a vector by it again and again turns the
    // vector towards the direction of greatest spread.
    glm::mat3 spread(0.0f);
    for (size_t i = 0; i < 16; ++i)
    {
        glm::vec3 offset = colours.Values[i] - mean;
        spread += glm::outerProduct(offset, offset) * colours.Weights[i];
    }
    glm::vec3 axis(0.9f, 1.0f, 0.7f);
    for (int i = 0; i < 8; ++i)
    {
        glm::vec3 next = spread * axis;
        float length = glm::length(next);
        // A block of one colour has no spread and so no direction; dividing by the length would
        // give no numbers.
        if (length < 1e-9f)
        {
            return {mean, mean};
        }
        axis = next / length;
    }

    float lowest = 0, highest = 0;
    for (const glm::vec3& colour : colours.Values)
    {
        float along = glm::dot(colour - mean, axis);
        lowest = std::min(lowest, along);
        highest = std::max(highest, along);
    }
    // These can lie outside 0 to 1; Pack clamps them.
    return {mean + axis * highest, mean + axis * lowest};
}

uint16_t Pack(const glm::vec3& colour)
{
    // Five, six and five bits, rounded by the added half. A grey of 0.5 gives 16, 32 and 16,
    // packed as 33808.
    glm::vec3 steps = glm::clamp(colour, 0.0f, 1.0f) * glm::vec3(31, 63, 31) + 0.5f;
    return uint16_t(uint32_t(steps.r) << 11 | uint32_t(steps.g) << 5 | uint32_t(steps.b));
}

glm::vec3 Unpack(uint16_t packed)
{
    return glm::vec3(packed >> 11, packed >> 5 & 63, packed & 31) / glm::vec3(31, 63, 31);
}

// How much of the second colour each index takes.
constexpr std::array<float, 4> Shares = {0.0f, 1.0f, 1 / 3.0f, 2 / 3.0f};

// Encode leaves First at least as large as Second as packed numbers, and the indices hold only for
// that order. Error is the weighted sum of squared distances.
struct ColourBlock
{
    uint16_t First;
    uint16_t Second;
    std::array<uint8_t, 16> Indices;
    float Error;
};

ColourBlock Encode(const Colours& colours, const Ends& ends)
{
    ColourBlock block{Pack(ends.First), Pack(ends.Second), {}, 0};
    if (block.First < block.Second) // the other order means something else
    {
        std::swap(block.First, block.Second);
    }
    std::array<glm::vec3, 4> palette;
    for (size_t i = 0; i < palette.size(); ++i)
    {
        // Mixes the unpacked ends and not the exact ones, so the error includes what rounding to
        // 16 bits loses.
        palette[i] = glm::mix(Unpack(block.First), Unpack(block.Second), Shares[i]);
    }
    // Equal ends also mean the other mode in BC1, where index 3 is transparent black, so only
    // index 0 may be used.
    size_t choices = block.First == block.Second ? 1 : palette.size();
    for (size_t i = 0; i < 16; ++i)
    {
        float nearest = 1e9f;
        for (size_t choice = 0; choice < choices; ++choice)
        {
            glm::vec3 offset = colours.Values[i] - palette[choice];
            if (float distance = glm::dot(offset, offset); distance < nearest)
            {
                nearest = distance;
                block.Indices[i] = uint8_t(choice);
            }
        }
        block.Error += nearest * colours.Weights[i];
    }
    return block;
}

// The two colours that suit the chosen indices best, by least squares.
Ends Refine(const Colours& colours, const ColourBlock& block)
{
    // Each pixel should be (1 - share) * first + share * second. The sums are the normal equations
    // of that, two unknowns for each channel, solved below by Cramer's rule.
    float firstSquare = 0, both = 0, secondSquare = 0;
    glm::vec3 first(0.0f), second(0.0f);
    for (size_t i = 0; i < 16; ++i)
    {
        float share = Shares[block.Indices[i]], weight = colours.Weights[i];
        firstSquare += weight * (1 - share) * (1 - share);
        both += weight * (1 - share) * share;
        secondSquare += weight * share * share;
        first += colours.Values[i] * (weight * (1 - share));
        second += colours.Values[i] * (weight * share);
    }
    float determinant = firstSquare * secondSquare - both * both;
    // When all pixels share one index, the equations do not settle two colours. The old ends are
    // returned, the error stays the same and the search stops.
    if (determinant < 1e-6f)
    {
        return {Unpack(block.First), Unpack(block.Second)};
    }
    return {(first * secondSquare - second * both) / determinant, (second * firstSquare - first * both) / determinant};
}

uint8_t ToByte(float value)
{
    return uint8_t(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
}

// The eight values between two ends; an end that is not the higher one gives six, nothing and everything.
std::array<int, 8> GetAlphaRamp(int first, int second)
{
    std::array<int, 8> ramp = {first, second, 0, 0, 0, 0, 0, 255};
    // Ends 200 and 60 give 180, 160, 140, 120, 100 and 80 between them, overwriting the last two
    // entries. Ends 0 and 100 give 20, 40, 60 and 80, and the 0 and 255 at the end stay.
    int steps = first > second ? 7 : 5;
    for (int i = 1; i < steps; ++i)
    {
        ramp[size_t(i) + 1] = (first * (steps - i) + second * i) / steps;
    }
    return ramp;
}

struct AlphaBlock
{
    uint64_t Bits = 0;
    int Error = 0;
};

AlphaBlock EncodeAlpha(const std::array<uint8_t, 16>& values, int first, int second)
{
    std::array<int, 8> ramp = GetAlphaRamp(first, second);
    AlphaBlock block{uint64_t(first) | uint64_t(second) << 8};
    for (size_t i = 0; i < values.size(); ++i)
    {
        auto distance = [&](int step) { return std::abs(step - values[i]); };
        auto nearest = std::ranges::min_element(ramp, {}, distance);
        // The ends take the lowest 16 bits and each index three more; the last one begins at bit
        // 61 and fills the 64.
        block.Bits |= uint64_t(nearest - ramp.begin()) << (16 + 3 * i);
        block.Error += distance(*nearest) * distance(*nearest);
    }
    return block;
}
}

std::array<std::byte, 8> CompressColours(const PixelBlock& pixels)
{
    Colours colours = TakeColours(pixels);
    ColourBlock best = Encode(colours, FindEnds(colours));
    for (int i = 0; i < Refinements; ++i)
    {
        ColourBlock next = Encode(colours, Refine(colours, best));
        // Both errors are measured on the same colours and weights, so they compare directly; a
        // round without gain is dropped.
        if (next.Error >= best.Error)
        {
            break;
        }
        best = next;
    }
    uint64_t bits = best.First | uint64_t(best.Second) << 16;
    for (size_t i = 0; i < 16; ++i)
    {
        bits |= uint64_t(best.Indices[i]) << (32 + 2 * i);
    }
    // The bytes keep the machine's order, so the first colour comes first, as the format wants, on
    // little-endian machines.
    return std::bit_cast<std::array<std::byte, 8>>(bits);
}

std::array<std::byte, 8> CompressAlphaSteps(const PixelBlock& pixels)
{
    uint64_t bits = 0;
    for (size_t i = 0; i < pixels.size(); ++i)
    {
        // Four bits for each pixel, the first one lowest: an alpha of 0.5 gives 7.5 + 0.5 = 8.
        bits |= uint64_t(std::clamp(pixels[i].a, 0.0f, 1.0f) * 15 + 0.5f) << (4 * i);
    }
    return std::bit_cast<std::array<std::byte, 8>>(bits);
}

std::array<std::byte, 8> CompressAlphaRamp(const PixelBlock& pixels)
{
    std::array<uint8_t, 16> values;
    std::ranges::transform(pixels, values.begin(), [](const glm::vec4& pixel) { return ToByte(pixel.a); });
    auto [lowest, highest] = std::ranges::minmax(values);

    // Nothing and everything cost no ends of the second ramp.
    int innerLowest = 255, innerHighest = 0;
    for (uint8_t value : values)
    {
        if (value != 0 && value != 255)
        {
            innerLowest = std::min<int>(innerLowest, value);
            innerHighest = std::max<int>(innerHighest, value);
        }
    }
    AlphaBlock whole = EncodeAlpha(values, highest, lowest);
    // Passing the lower end first selects the ramp with its own 0 and 255. For alphas 0, 100, 120
    // and 255 it hits all four exactly, while the whole ramp gives 109 for both 100 and 120. If
    // there is nothing between 0 and 255, min makes both ends 0, and the block is still exact.
    AlphaBlock inner = EncodeAlpha(values, std::min(innerLowest, innerHighest), innerHighest);
    return std::bit_cast<std::array<std::byte, 8>>(inner.Error < whole.Error ? inner.Bits : whole.Bits);
}
