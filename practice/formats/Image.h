#pragma once

#include <cstdint>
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

    uint32_t Width;
    uint32_t Height;
    std::vector<glm::vec4> Pixels;
};
