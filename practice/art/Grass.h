#pragma once

#include "practice/art/Canvas.h"
#include "practice/formats/MapFile.h"
#include "practice/formats/MeshFile.h"

// Tufts that stand on the ground of the landscape, all in one model whose place is the origin. Texture: Grass.dds.
constexpr char GrassTexture[] = "Grass.dds";
PracticeImage PaintGrassTexture();
// They take their light from the map's ground and the shade on it.
PracticeMesh GrowGrass(const PracticeMap& map, const Canvas& shade);
