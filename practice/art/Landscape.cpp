/*
 * Describes the terrain as functions of a position, with nothing stored. GetLand, GetPaving and
 * GetPath give signed distances, and GetHeight builds on the first and the last of them, so moving
 * the shore or the path also reshapes the hills. GetPointOfPath walks the same points that GetPath
 * measures against.
 */
#include "practice/art/Landscape.h"

#include "practice/art/Noise.h"
#include "practice/art/Ways.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <iterator>

namespace
{
// Where the ground changes, it does so from cell to cell. Straight and diagonal lines stay smooth there.
constexpr glm::vec2 PathPoints[] = {{-51.5f, -56}, {-0.5f, -5}, {-0.5f, 5}, {1.5f, 7}, {1.5f, 14}, {-3.5f, 19}};
constexpr float PathHalfWidth = 0.95f;
constexpr float PavingHalf = 3.2f, PavingDiagonal = 4.2f; // of an octagon

struct Island
{
    glm::vec2 Middle;
    float Radius;
};
constexpr Island Islands[] = {{{-11, 32}, 5.5f}, {{7, 41}, 6.0f}, {{-24, 44}, 7.0f}};

float GetDistanceToLine(const glm::vec2& position, const glm::vec2& from, const glm::vec2& to)
{
    // The share is clamped so that positions beyond an end are measured to that end. The two ends
    // must differ, or this divides by 0.
    float along = glm::dot(position - from, to - from) / glm::dot(to - from, to - from);
    return glm::distance(position, glm::mix(from, to, std::clamp(along, 0.0f, 1.0f)));
}
}

float Landscape::GetLand(const glm::vec2& position)
{
    float shore = 18 + 0.30f * position.x + 2.2f * std::sin(position.x * 0.21f + 0.8f) +
                  1.2f * Noise(position * 0.23f, Endless, 11);
    float land = (shore - position.y) * 0.9f;
    for (const Island& island : Islands)
    {
        land = std::max(land, (island.Radius + 1.5f * Noise(position * 0.3f, Endless, 12) -
                               glm::distance(position, island.Middle)) *
                                  0.9f);
    }
    return land;
}

float Landscape::GetPaving(const glm::vec2& position)
{
    glm::vec2 size = glm::abs(position);
    // The smaller margin counts: (3, 0) gives min(0.2, 1.2) = 0.2, inside, while (2.5, 2.5) gives
    // min(0.7, -0.8) = -0.8, outside.
    return std::min(PavingHalf - std::max(size.x, size.y), PavingDiagonal - size.x - size.y);
}

float Landscape::GetPath(const glm::vec2& position)
{
    float distance = 1e9f;
    for (size_t i = 1; i < std::size(PathPoints); ++i)
    {
        distance = std::min(distance, GetDistanceToLine(position, PathPoints[i - 1], PathPoints[i]));
    }
    return PathHalfWidth - distance;
}

glm::vec2 Landscape::GetPointOfPath(float along)
{
    auto find = [](float rest)
    {
        size_t part = 1;
        // The last part is never subtracted, so a distance past the end runs straight on. The
        // parts add up to about 99, a little less than PathLength.
        for (; part + 1 < std::size(PathPoints); ++part)
        {
            float length = glm::distance(PathPoints[part - 1], PathPoints[part]);
            if (rest < length)
            {
                break;
            }
            rest -= length;
        }
        return PathPoints[part - 1] + rest * glm::normalize(PathPoints[part] - PathPoints[part - 1]);
    };
    // The mean of three points 1.5 apart cuts the corners and changes nothing along a straight
    // part.
    return (find(along - 1.5f) + find(along) + find(along + 1.5f)) / 3.0f;
}

float Landscape::GetHeight(const glm::vec2& position)
{
    float land = GetLand(position);
    // The lake bed sinks to 2.5 below the water, reached at land = -7.1. The beach rises by at
    // most 0.16 * 3 = 0.48, the same 0.48 that the next step leaves out to end at 0.
    float height = WaterHeight + (land < 0 ? std::max(land * 0.35f, -2.5f) : 0.16f * std::min(land, 3.0f));
    // From the beach up to the terrace, which lies at 0.
    height += (-WaterHeight - 0.48f) * Rise(land, 2.5f, 11.0f);

    // Hills on both sides frame the view; terrace and path stay even.
    float even = std::min(Rise(glm::length(position), 4.5f, 10.0f), Rise(-GetPath(position), 0.2f, 4.0f));
    float hills = 0.8f * Noise(position * 0.11f, Endless, 41) + 0.35f * Noise(position * 0.27f, Endless, 42);
    float sides = 1.6f * Rise(std::abs(position.x - 1), 7.0f, 20.0f);
    // Hills fade out towards the lake, so that the height still meets the water where land is 0.
    return height + even * Rise(land, 1.0f, 8.0f) * (hills + sides);
}
