#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <glm/vec4.hpp>

// The blocks of DDS textures: 4 x 4 pixels, in rows from the top.
using PixelBlock = std::array<glm::vec4, 16>;

// Two colours and what each pixel takes of them. Transparent pixels hardly count.
std::array<std::byte, 8> CompressColours(const PixelBlock& pixels);
// Four bits of alpha for each pixel.
std::array<std::byte, 8> CompressAlphaSteps(const PixelBlock& pixels);
// Two alpha values and what each pixel takes of them.
std::array<std::byte, 8> CompressAlphaRamp(const PixelBlock& pixels);
