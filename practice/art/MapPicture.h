#pragma once

#include "practice/art/Land.h"
#include "practice/art/SceneThing.h"

#include <span>

// A map from above, as the windows for maps expect it: 512 pixels wide, the origin in the middle, north at the top, and
// as many units from there to the edges as they ask for. Where the land ends, so does the drawing.
PracticeImage DrawMap(const Land& land, std::span<const SceneThing> things, float reach);
