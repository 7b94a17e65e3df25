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

// Slerp without its angles and sines, which take most of the time of a pose: a straight way between two rotations, with
// a factor that makes up for the changing speed. `near` is the cosine between them on the short way. The numbers are a
// fit over all angles; the rotation is less than a thousandth of a radian off, and far less between keys as close
// together as those of an animation. Its length is not 1.
template <typename Number>
Number EvenOut(Number factor, Number near)
{
    Number bend = 1.0904f + near * (-3.2452f + near * (3.55645f - near * 1.43519f));
    Number slope = 0.848013f + near * (-1.06021f + near * 0.215638f);
    Number middle = factor - 0.5f;
    return factor + factor * middle * (factor - 1.0f) * (bend * middle * middle + slope);
}

// What Interpolate gives, as matrices: for four bones at once, in less than half the time.
std::array<qzBoneMatrix, 4> PlaceFourBones(const std::array<KeyStep, 4>& steps);
}
