#pragma once

#include "practice/art/Land.h"
#include "practice/art/Shade.h"

// A map from above, as the windows for maps expect it: a pixel for each unit, the origin in the middle, north at the
// top. Where the land ends, so does the drawing.
PracticeImage DrawMap(const Land& land, std::span<const ShadeCaster> things);

// The round hole through which the small map is seen.
PracticeImage DrawMapCover();
