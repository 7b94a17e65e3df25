#pragma once

#include "engine/math/Transform.h"

#include <array>
#include <bit>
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
glm::mat4 ToMatrix(const qzBoneMatrix& bone);

// The two below run for each bone of each character in view.

// What ComposeMatrix gives.
inline qzBoneMatrix ToBoneMatrix(const MatrixParts& parts)
{
    const glm::quat& q = parts.Rotation;
    glm::vec3 twice(q.x + q.x, q.y + q.y, q.z + q.z);
    float xx = q.x * twice.x, yy = q.y * twice.y, zz = q.z * twice.z;
    float xy = q.x * twice.y, xz = q.x * twice.z, yz = q.y * twice.z;
    float wx = q.w * twice.x, wy = q.w * twice.y, wz = q.w * twice.z;
    const glm::vec3 &scale = parts.Scale, &position = parts.Translation;
    return {{{{(1.0f - yy - zz) * scale.x, (xy - wz) * scale.y, (xz + wy) * scale.z, position.x},
              {(xy + wz) * scale.x, (1.0f - xx - zz) * scale.y, (yz - wx) * scale.z, position.y},
              {(xz - wy) * scale.x, (yz + wx) * scale.y, (1.0f - xx - yy) * scale.z, position.z}}}};
}

// Applies `first`, then `second`. One instruction for four numbers: the compiler finds that out only for these types.
inline qzBoneMatrix Multiply(const qzBoneMatrix& first, const qzBoneMatrix& second)
{
    using Four [[gnu::vector_size(16)]] = float;
    auto rows = std::bit_cast<std::array<Four, 3>>(first);
    std::array<Four, 3> product;
    for (size_t i = 0; i < 3; ++i)
    {
        const glm::vec4& row = second.Rows[i];
        product[i] = row.x * rows[0] + row.y * rows[1] + row.z * rows[2] + Four{0.0f, 0.0f, 0.0f, row.w};
    }
    return std::bit_cast<qzBoneMatrix>(product);
}
}
