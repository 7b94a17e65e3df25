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

// What Interpolate gives, as matrices: for four bones at once, in less than half the time.
std::array<qzBoneMatrix, 4> PlaceFourBones(const std::array<KeyStep, 4>& steps);
}
