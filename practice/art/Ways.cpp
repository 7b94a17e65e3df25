/*
 * Finds how far a position is from ways drawn as lines of points, and from that blends ground
 * heights and tells how deep inside a way it lies.
 */
#include "practice/art/Ways.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace
{
struct Nearest
{
    float Distance;
    float Height;
};

Nearest FindNearest(std::span<const glm::vec3> line, const glm::vec2& position)
{
    Nearest nearest{1e9f, 0};
    for (size_t i = 1; i < line.size(); ++i)
    {
        glm::vec2 from(line[i - 1].x, line[i - 1].z), to(line[i].x, line[i].z);
        // Consecutive points must differ in x or z, as their squared distance divides here.
        float along = std::clamp(glm::dot(position - from, to - from) / glm::dot(to - from, to - from), 0.0f, 1.0f);
        float distance = glm::distance(position, glm::mix(from, to, along));
        if (distance < nearest.Distance)
        {
            nearest = {distance, glm::mix(line[i - 1].y, line[i].y, along)};
        }
    }
    return nearest;
}
}

float Rise(float value, float low, float high)
{
    return glm::smoothstep(low, high, value);
}

float Level(const Way& way, const glm::vec2& position, float height)
{
    Nearest nearest = FindNearest(way.Line, position);
    // With a HalfWidth of 1 the way's height holds up to 1.4 from its line, and the ground's own
    // from 4.2 on.
    return glm::mix(nearest.Height, height, Rise(nearest.Distance, way.HalfWidth + 0.4f, way.HalfWidth + 3.2f));
}

float GetPathOf(std::span<const Way> ways, const glm::vec2& position)
{
    float path = -1e9f;
    for (const Way& way : ways)
    {
        path = std::max(path, way.HalfWidth - FindNearest(way.Line, position).Distance);
    }
    return path;
}
