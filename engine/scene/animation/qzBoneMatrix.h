#pragma once

#include "engine/math/Transform.h"

#include <array>
#include <glm/vec4.hpp>

namespace QZ3D
{
// A matrix that moves, turns and scales, in the three registers that a shader takes: a point (x, y, z, 1) goes to its
// products with the rows.
struct qzBoneMatrix
{
    std::array<glm::vec4, 3> Rows{{{1.0f, 0.0f, 0.0f, 0.0f}, {0.0f, 1.0f, 0.0f, 0.0f}, {0.0f, 0.0f, 1.0f, 0.0f}}};
};

qzBoneMatrix ToBoneMatrix(const glm::mat4& matrix);
qzBoneMatrix ToBoneMatrix(const MatrixParts& parts);
glm::mat4 ToMatrix(const qzBoneMatrix& bone);

// Applies `first`, then `second`.
inline qzBoneMatrix Multiply(const qzBoneMatrix& first, const qzBoneMatrix& second)
{
    qzBoneMatrix product;
    for (size_t i = 0; i < 3; ++i)
    {
        const glm::vec4& row = second.Rows[i];
        product.Rows[i] = row.x * first.Rows[0] + row.y * first.Rows[1] + row.z * first.Rows[2];
        product.Rows[i].w += row.w;
    }
    return product;
}
}
