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

// A whole row for the processor. Rows that are written number by number and then read at once would make it wait.
using BoneRow [[gnu::vector_size(16)]] = float;

// What ComposeMatrix gives.
inline qzBoneMatrix ToBoneMatrix(const MatrixParts& parts)
{
    const glm::quat& q = parts.Rotation;
    glm::vec3 twice(q.x + q.x, q.y + q.y, q.z + q.z);
    float xx = q.x * twice.x, yy = q.y * twice.y, zz = q.z * twice.z;
    float xy = q.x * twice.y, xz = q.x * twice.z, yz = q.y * twice.z;
    float wx = q.w * twice.x, wy = q.w * twice.y, wz = q.w * twice.z;
    const glm::vec3& position = parts.Translation;
    BoneRow scale{parts.Scale.x, parts.Scale.y, parts.Scale.z, 1.0f};
    return std::bit_cast<qzBoneMatrix>(std::array{
        BoneRow{1.0f - yy - zz, xy - wz, xz + wy, position.x} * scale,
        BoneRow{xy + wz, 1.0f - xx - zz, yz - wx, position.y} * scale,
        BoneRow{xz - wy, yz + wx, 1.0f - xx - yy, position.z} * scale,
    });
}

// Applies `first`, then `second`.
inline qzBoneMatrix Multiply(const qzBoneMatrix& first, const qzBoneMatrix& second)
{
    auto rows = std::bit_cast<std::array<BoneRow, 3>>(first);
    std::array<BoneRow, 3> product;
    for (size_t i = 0; i < 3; ++i)
    {
        const glm::vec4& row = second.Rows[i];
        product[i] = row.x * rows[0] + row.y * rows[1] + row.z * rows[2] + BoneRow{0.0f, 0.0f, 0.0f, row.w};
    }
    return std::bit_cast<qzBoneMatrix>(product);
}
}
