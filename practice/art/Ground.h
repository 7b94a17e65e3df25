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

// Fills the ground and the water of a map, with a mosaic in its middle. The names of textures and everything that
// stands there are left to others.
void BuildGround(PracticeMap& map, const Land& land, std::span<const Crown> crowns);
