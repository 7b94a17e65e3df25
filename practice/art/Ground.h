#pragma once

#include "practice/formats/MapFile.h"

#include <glm/vec2.hpp>
#include <span>

// Something that stands on the ground and takes light from it.
struct ShadowCaster
{
    glm::vec2 Position;
    float Radius;     // of what hides the sun
    float Height;     // of its middle
    float FootRadius; // of what touches the ground
    bool DropsPetals = false;
};

// The ground and the water of the landscape. The names of textures and everything that stands there are left to others.
PracticeMap BuildGround(std::span<const ShadowCaster> casters);
