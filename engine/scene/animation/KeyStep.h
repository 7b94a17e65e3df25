#pragma once

#include "engine/scene/animation/qzBoneMatrix.h"

#include <array>

namespace QZ3D
{
// On the way from one key to another: factor 0 is the first, 1 the second.
struct KeyStep
{
    const MatrixParts* From;
    const MatrixParts* To;
    float Factor;
};

// Where four bones are, in half the time that they would take one by one.
std::array<qzBoneMatrix, 4> PlaceFourBones(const std::array<KeyStep, 4>& steps);
}
