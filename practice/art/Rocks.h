#pragma once

#include "practice/formats/Image.h"
#include "practice/formats/MeshFile.h"

// Rocks with the texture Rock.dds. Each fills about a unit around its middle and stands well when sunk into the ground.
constexpr char RockTexture[] = "Rock.dds";
PracticeImage PaintRockTexture();
PracticeMesh BuildRock(uint32_t seed);
