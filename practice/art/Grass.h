#pragma once

#include "practice/art/Shade.h"
#include "practice/formats/MapFile.h"
#include "practice/formats/MeshFile.h"

// Tufts that stand on the ground of the landscape, all in one model whose place is the origin. Texture: Grass.dds.
constexpr char GrassTexture[] = "Grass.dds";
PracticeImage PaintGrassTexture();
struct GrassPlan
{
    glm::vec2 Low, High; // where it is seen
    float BareRadius;    // nothing grows around the origin
    int Attempts;
    float Size = 1;
    uint32_t Seed = 0;
};
// They take their light from the map's ground and the shade on it.
PracticeMesh GrowGrass(const GrassPlan& plan, const Land& land, const PracticeMap& map, const GroundShade& shade);
