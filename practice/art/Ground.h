#pragma once

#include "practice/art/Land.h"
#include "practice/formats/MapFile.h"

#include <span>

// Something that hides the sky from the ground below it.
struct Crown
{
    glm::vec2 Position;
    float Radius;
    bool DropsPetals = false;
};

// Fills the ground and the water of a map, with a mosaic in its middle if that is paved. The names of textures and
// everything that stands there are left to others.
void BuildGround(PracticeMap& map, const Land& land, std::span<const Crown> crowns);

constexpr float WaterFade = 4.5f; // units before the edge of a map, where others can go on with it
// How water is tinted, and how much it hides: it is clear at the shore, and the wind draws long streaks.
uint32_t GetWaterColour(const glm::vec2& position, float depth, float opacity);
