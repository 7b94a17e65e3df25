#pragma once

#include "records/ThingPlace.h"
#include "UILogic/cell/CellGroup.h"

// What a cell shows of a thing; null for an empty one. It is covered while something holds the thing, and while the
// player carries it.
CellView ShowThing(const Thing* thing);

// For the hand. Nothing when the thing is locked, or there is none.
HandSource TakeThing(const ThingPlace& place);

// What was taken, while it lies there: by now it may be another thing, or none.
const Thing* FindSameThing(const HandSource& source);
