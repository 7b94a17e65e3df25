#pragma once

#include "engine/math/Transform.h"

#include <array>
#include <bit>
#include <cstring>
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

inline void Transpose(BoneRow& a, BoneRow& b, BoneRow& c, BoneRow& d)
{
    BoneRow lowAB = __builtin_shufflevector(a, b, 0, 4, 1, 5), highAB = __builtin_shufflevector(a, b, 2, 6, 3, 7);
    BoneRow lowCD = __builtin_shufflevector(c, d, 0, 4, 1, 5), highCD = __builtin_shufflevector(c, d, 2, 6, 3, 7);
    a = __builtin_shufflevector(lowAB, lowCD, 0, 1, 4, 5);
    b = __builtin_shufflevector(lowAB, lowCD, 2, 3, 6, 7);
    c = __builtin_shufflevector(highAB, highCD, 0, 1, 4, 5);
    d = __builtin_shufflevector(highAB, highCD, 2, 3, 6, 7);
}

// The first `count` registers of a shader, which takes matrices as rows for column vectors.
inline void WriteRows(const glm::mat4& matrix, glm::vec4* registers, size_t count = 4)
{
    auto rows = std::bit_cast<std::array<BoneRow, 4>>(matrix);
    Transpose(rows[0], rows[1], rows[2], rows[3]);
    std::memcpy(registers, rows.data(), count * sizeof(glm::vec4));
}

// What ComposeMatrix gives; the rotation may have any length.
inline qzBoneMatrix ToBoneMatrix(const MatrixParts& parts)
{
    const glm::quat& q = parts.Rotation;
    glm::vec3 twice = glm::vec3(q.x, q.y, q.z) * (2.0f / glm::dot(q, q));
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
