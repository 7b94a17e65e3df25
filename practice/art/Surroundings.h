#pragma once

#include "practice/art/Land.h"
#include "practice/formats/Image.h"
#include "practice/formats/MeshFile.h"

#include <array>

// What one sees beyond the edge of a map of 64 x 64 cells. Their place is the origin.
PracticeMesh BuildHillsAround(const Land& land);  // meadows that go on where those of the map end
PracticeMesh BuildCoastsAround(const Land& land); // and all that is bare: beaches, islands, roads
// Woods on the hills: in the west, the south and the east, each so far from the edge that no camera gets behind them.
std::array<PracticeMesh, 3> GrowWoodsAround(const Land& land);
constexpr char FarMeadowTexture[] = "FarMeadow.dds";
PracticeImage PaintFarMeadow();
// In the north, from that z on; its waves stand still.
PracticeMesh BuildLakeAround(const Land& land, float south);

// Cliffs are too steep for the ground's own texture: crags cover them, in a model for each quarter of the map.
PracticeMesh PileCrags(const Land& land, const glm::vec2& low, uint32_t seed);
