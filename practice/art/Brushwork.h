#pragma once

#include "practice/art/Canvas.h"
#include "practice/land/Random.h"

#include <array>
#include <span>

constexpr uint32_t PixelsPerUnit = 192; // a little more than the ground's textures show

// From the darkest to the brightest.
inline constexpr std::array MeadowColours = {glm::vec3(0.39f, 0.46f, 0.22f), glm::vec3(0.52f, 0.59f, 0.28f),
                                             glm::vec3(0.65f, 0.69f, 0.35f), glm::vec3(0.82f, 0.79f, 0.44f)};

// A colour of a palette, for a brightness from 0 to 1.
glm::vec3 Pick(std::span<const glm::vec3> palette, float brightness);

// A canvas with soft spots of the palette's colours, about `grain` of them along each unit.
Canvas MakeMottled(const glm::ivec2& size, std::span<const glm::vec3> palette, int grain, uint32_t seed);

// A stone with its lit and its shaded side, and some shadow on the ground.
void DrawStone(Canvas& canvas, const glm::vec2& middle, float radius, const glm::vec3& colour, float angle);
