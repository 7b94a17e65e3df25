#pragma once

#include "practice/art/effects/Motion.h"

// A part of an effect: a mesh, and how it looks in each frame.
struct EffectModel
{
    PracticeMesh Mesh;
    PracticeAnimation::Model Look; // does not name the mesh yet
};

// Forms with a picture, or particles, as a row of the table says. Both throw when that makes no sense.
EffectModel MakeShape(const XMLRow& row, size_t frames);
EffectModel MakeSparks(const XMLRow& row, size_t frames);

// RRGGBB
glm::vec3 ToColour(const std::string& text);
