#pragma once

#include <cstdint>
#include <glm/vec2.hpp>

// Soft random hills from -1 to 1, one or two to each unit. They repeat after that many units along x and y.
float Noise(const glm::vec2& position, const glm::ivec2& period, uint32_t seed = 0);
constexpr glm::ivec2 Endless(4096); // a period that nobody sees

// The same with finer and finer hills on top.
float LayeredNoise(const glm::vec2& position, const glm::ivec2& period, int layers, uint32_t seed = 0);
