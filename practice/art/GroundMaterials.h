#pragma once

#include "practice/art/Canvas.h"
#include "practice/land/Random.h"

// What the ground is made of, seen from above with +z upwards. A unit is a cell of the map.

Canvas PaintMeadow(); // 8 x 4 units

// These repeat in every unit.
Canvas PaintSand();
Canvas PaintRock();
Canvas PaintEarth();
Canvas PaintUndergrowth();
Canvas PaintPaving();

// 4 x 4 units. At the borders of its units the sea floor is sand, and at its outermost borders the mosaic is paving.
Canvas PaintSeaFloor();
Canvas PaintMosaic();

// 4 x 4 units, with flowers, a tuft, pebbles and petals in each row and nothing around them.
Canvas PaintDetails();
