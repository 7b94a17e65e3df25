#pragma once

#include "practice/formats/MeshFile.h"

// Wooden things by the water, with the texture Gate.dds.

// Begins where it stands and leads out along +z, a step above the ground.
PracticeMesh BuildJetty();
// A rowing boat that lies along z in the water.
PracticeMesh BuildBoat();
