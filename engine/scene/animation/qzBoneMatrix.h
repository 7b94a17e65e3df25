#pragma once

#include "engine/math/Transform.h"

#include <array>
#include <glm/vec4.hpp>

namespace QZ3D
{
// A matrix that neither tilts nor divides, in the three registers that a shader takes: a point (x, y, z, 1) goes to its
// products with the rows.
struct qzBoneMatrix
{
    std::array<glm::vec4, 3> Rows{{{1.0f, 0.0f, 0.0f, 0.0f}, {0.0f, 1.0f, 0.0f, 0.0f}, {0.0f, 0.0f, 1.0f, 0.0f}}};
};

qzBoneMatrix ToBoneMatrix(const glm::mat4& matrix);
glm::mat4 ToMatrix(const qzBoneMatrix& bone);
}
