#pragma once

#include "practice/formats/MeshFile.h"

// What one sees beyond the edge of the meadow. Their place is the origin.
PracticeMesh BuildHillsAround();
PracticeMesh BuildLakeAround(); // its waves stand still
