/*
 * Turns angles in radians into vectors of length 1; 0 points along x.
 */
#pragma once

#include <cmath>
#include <glm/vec2.hpp>

constexpr float TwoPi = 6.2831853f;

inline glm::vec2 GetDirection(float radians)
{
    return {std::cos(radians), std::sin(radians)};
}
