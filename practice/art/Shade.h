#pragma once

#include "practice/art/Canvas.h"
#include "practice/formats/MeshFile.h"

#include <span>

// The shadows that lie on the ground around the login scene's camera: a picture, and a model that spreads it over the
// ground, whose place is the origin.
constexpr char ShadeTexture[] = "Shade.dds";

struct ShadeCaster
{
    const PracticeMesh* Mesh;
    const PracticeImage* Texture; // the sun shines through its transparent parts
    glm::mat4 Place;              // from the mesh into the scene
    float FootRadius;             // of what touches the ground
};
Canvas PaintShade(std::span<const ShadeCaster> casters);
PracticeMesh BuildShade();

// The share of the light that the shade leaves at a place.
float GetLightIn(const Canvas& shade, const glm::vec2& position);
