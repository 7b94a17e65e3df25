#pragma once

#include <algorithm>
#include <cstdint>
#include <glm/common.hpp>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <vector>

// A picture while it is painted: red, green, blue and alpha from 0 to 1, rows from the top.
struct PracticeImage
{
    PracticeImage(uint32_t width, uint32_t height, const glm::vec4& colour = {0, 0, 0, 0})
        : Width(width), Height(height), Pixels(size_t(width) * height, colour)
    {
    }

    glm::vec4& At(uint32_t x, uint32_t y) { return Pixels[size_t(y) * Width + x]; }
    const glm::vec4& At(uint32_t x, uint32_t y) const { return Pixels[size_t(y) * Width + x]; }

    // By texture coordinates; the picture repeats.
    const glm::vec4& Get(const glm::vec2& coordinates) const
    {
        const glm::vec2 inside = glm::fract(coordinates);
        return At(std::min(uint32_t(inside.x * float(Width)), Width - 1),
                  std::min(uint32_t(inside.y * float(Height)), Height - 1));
    }

    uint32_t Width;
    uint32_t Height;
    std::vector<glm::vec4> Pixels;
};
