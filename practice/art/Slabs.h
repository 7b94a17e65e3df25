#pragma once

#include "practice/art/Shade.h"
#include "practice/formats/MeshFile.h"

struct SlabPlan
{
    float RingInside, RingOutside; // radii around the origin
    int RingSlabs;
    glm::vec2 (*GetPointOfPath)(float along);
    float PathLength;
    float Size = 1;
};

// A stone ring around a place in the middle and the stepping stones of a path, all in one model whose place is the
// origin. They have the texture of the rocks and take the shade on the ground.
PracticeMesh LaySlabs(const SlabPlan& plan, const Land& land, const GroundShade& shade);
