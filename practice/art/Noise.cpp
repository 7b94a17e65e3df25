/*
 * Gradient noise that repeats: each point of a grid gets a direction picked by its wrapped
 * coordinates and the seed, and Noise blends the slopes of the four points around a position.
 * LayeredNoise sums finer and finer versions of it.
 */
#include "practice/art/Noise.h"

#include "practice/land/Angles.h"
#include "practice/land/Random.h"

#include <array>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace
{
int Wrap(int value, int period)
{
    if (value >= 0 && value < period) // mostly; a division takes longer than all else here
    {
        return value;
    }
    // The remainder keeps the sign of the value: -1 with a period of 7 leaves -1, which becomes 6.
    int rest = value % period;
    return rest < 0 ? rest + period : rest;
}

// Sine and cosine would take most of the time.
const std::array<glm::vec2, 256> Directions = []
{
    std::array<glm::vec2, 256> directions;
    for (size_t i = 0; i < directions.size(); ++i)
    {
        directions[i] = GetDirection(float(i) / float(directions.size()) * TwoPi);
    }
    return directions;
}();

// The height at `offset` from a point of the grid, on a slope through that point.
float Slope(const glm::ivec2& point, const glm::ivec2& period, const glm::vec2& offset, uint32_t seed)
{
    uint32_t column = uint32_t(Wrap(point.x, period.x)), row = uint32_t(Wrap(point.y, period.y));
    // The top eight bits, from 0 to 255, fit the size of the table.
    uint32_t chosen = PracticeRandom(column * 0x8DA6B343u ^ row * 0xD8163841u ^ seed * 0xCB1AB31Fu).Next() >> 24;
    return glm::dot(offset, Directions[chosen]);
}
}

float Noise(const glm::vec2& position, const glm::ivec2& period, uint32_t seed)
{
    glm::vec2 corner = glm::floor(position), inside = position - corner;
    glm::ivec2 point(corner);
    // Level at 0 and at 1, so that no creases show along the grid; 0.5 stays 0.5.
    glm::vec2 share = inside * inside * inside * (inside * (inside * 6.0f - 15.0f) + 10.0f);
    auto slope = [&](int x, int y)
    { return Slope(point + glm::ivec2(x, y), period, inside - glm::vec2(float(x), float(y)), seed); };
    return 1.5f *
           glm::mix(glm::mix(slope(0, 0), slope(1, 0), share.x), glm::mix(slope(0, 1), slope(1, 1), share.x), share.y);
}

float LayeredNoise(const glm::vec2& position, const glm::ivec2& period, int layers, uint32_t seed)
{
    float sum = 0, height = 0.5f;
    for (int layer = 0; layer < layers; ++layer, height /= 2)
    {
        int scale = 1 << layer;
        // Position and period grow together, so every layer repeats over the same distance. The
        // seed changes as well, or the layers would share their hills.
        sum += height * Noise(position * float(scale), period * scale, seed + uint32_t(layer));
    }
    return sum;
}
