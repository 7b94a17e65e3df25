#pragma once

#include "practice/formats/Image.h"
#include "practice/formats/MeshFile.h"

// A wooden gate with a tiled roof and two lanterns, with the texture Gate.dds. One walks through it along z.
constexpr char GateTexture[] = "Gate.dds";
PracticeImage PaintGateTexture();
PracticeMesh BuildGate();
// A lantern of stone, as high as a child, with the same texture.
PracticeMesh BuildStoneLantern();
