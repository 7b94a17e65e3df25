#pragma once

#include "practice/art/Canvas.h"
#include "practice/formats/MeshFile.h"

// The stone ring around the terrace and the stepping stones of the path, all in one model whose place is the origin.
// They have the texture of the rocks and take the shade on the ground.
PracticeMesh LaySlabs(const Canvas& shade);
