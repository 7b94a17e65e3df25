#pragma once

#include "practice/formats/MapFile.h"

#include <glm/vec2.hpp>
#include <span>

// Something that hides the sky from the ground below it.
struct Crown
{
    glm::vec2 Position;
    float Radius;
    bool DropsPetals = false;
};

// The ground and the water of the landscape. The names of textures and everything that stands there are left to others.
PracticeMap BuildGround(std::span<const Crown> crowns);
