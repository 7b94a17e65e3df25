#pragma once

#include "practice/art/MeshBuilder.h"
#include "practice/formats/Image.h"

// A wooden gate with a tiled roof and two lanterns, with the texture Gate.dds. One walks through it along z.
constexpr char GateTexture[] = "Gate.dds";
PracticeImage PaintGateTexture();
glm::vec3 GetTileColour(float column, float row);                    // of all roofs
constexpr TextureArea WeatheredWood{{0.77f, 0.77f}, {0.98f, 0.98f}}; // without paint
PracticeMesh BuildGate();
// A lantern of stone, as high as a child, with the same texture.
PracticeMesh BuildStoneLantern();
