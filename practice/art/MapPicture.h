#pragma once

#include "practice/art/Land.h"
#include "practice/art/SceneThing.h"

#include <span>

// A map from above, as the windows for maps expect it: a pixel for each unit, the origin in the middle, north at the
// top. Where the land ends, so does the drawing.
PracticeImage DrawMap(const Land& land, std::span<const SceneThing> things);
