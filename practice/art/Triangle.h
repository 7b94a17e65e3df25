#pragma once

#include <array>
#include <glm/common.hpp>
#include <glm/vec2.hpp>

// What a place in the triangle has, when that changes evenly between the corners. It lies so far from the first one
// towards the second and the third.
template <typename Value>
Value Blend(const std::array<Value, 3>& corners, float second, float third)
{
    return corners[0] + second * (corners[1] - corners[0]) + third * (corners[2] - corners[0]);
}

// Calls back for each pixel of a square picture whose middle lies in the triangle: with the pixel, and with what Blend
// asks for.
template <typename Call>
void ForEachPixelIn(const std::array<glm::vec2, 3>& corners, int side, Call call)
{
    auto cross = [](const glm::vec2& a, const glm::vec2& b) { return a.x * b.y - a.y * b.x; };
    const glm::vec2 right = corners[1] - corners[0], down = corners[2] - corners[0];
    const float area = cross(right, down);
    const glm::ivec2 low = glm::max(glm::ivec2(glm::min(corners[0], glm::min(corners[1], corners[2]))), 0);
    const glm::ivec2 high = glm::min(glm::ivec2(glm::max(corners[0], glm::max(corners[1], corners[2]))) + 1, side);
    for (int y = low.y; y < high.y; ++y)
    {
        for (int x = low.x; x < high.x; ++x)
        {
            const glm::vec2 offset = glm::vec2(float(x) + 0.5f, float(y) + 0.5f) - corners[0];
            const float a = cross(offset, down) / area, b = cross(right, offset) / area;
            if (a >= 0 && b >= 0 && a + b <= 1)
            {
                call(glm::ivec2(x, y), a, b);
            }
        }
    }
}
