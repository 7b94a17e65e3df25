#pragma once

#include <algorithm>
#include <cstdint>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vec3.hpp>

// The light of the practice world, a warm morning. Models and ground carry it in the colours of their vertices.
namespace MorningLight
{
inline const glm::vec3 ToSun = glm::normalize(glm::vec3(-0.72f, 0.62f, -0.12f));
constexpr glm::vec3 Sun(0.98f, 0.84f, 0.58f);
constexpr glm::vec3 Sky(0.42f, 0.47f, 0.56f);
constexpr glm::vec3 Ground(0.24f, 0.23f, 0.16f); // what the meadow throws back
constexpr glm::vec3 Haze(0.87f, 0.85f, 0.77f);   // what the distance fades into

// What falls onto a surface. `open` is the share of the sky that it sees, `sun` the share of the sun.
inline glm::vec3 Get(const glm::vec3& normal, float open, float sun)
{
    float towardsSun = std::max(glm::dot(normal, ToSun), 0.0f);
    return (Sky * (0.65f + 0.35f * normal.y) + Ground * (0.5f - 0.5f * normal.y)) * open + Sun * sun * towardsSun;
}
}

inline glm::vec3 UnpackColour(uint32_t colour)
{
    return glm::vec3(colour >> 16 & 255, colour >> 8 & 255, colour & 255) / 255.0f;
}

// What is too bright keeps its hue.
inline uint32_t PackColour(const glm::vec3& colour, float alpha = 1)
{
    float brightest = std::max({colour.r, colour.g, colour.b, 1.0f});
    auto byte = [](float value) { return uint32_t(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    return byte(alpha) << 24 | byte(colour.r / brightest) << 16 | byte(colour.g / brightest) << 8 |
           byte(colour.b / brightest);
}
