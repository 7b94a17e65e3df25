#pragma once

#include "practice/art/Land.h"
#include "practice/formats/MeshFile.h"

// What one sees beyond the edge of a map of 64 x 64 cells. Their place is the origin.
PracticeMesh BuildHillsAround(const Land& land);
// In the north, from that z on; its waves stand still.
PracticeMesh BuildLakeAround(const Land& land, float south);

// Cliffs are too steep for the ground's own texture: crags cover them, in a model for each quarter of the map.
PracticeMesh PileCrags(const Land& land, const glm::vec2& low, uint32_t seed);
