/*
 * Places four bones at once by keeping each number of a key, such as the scale along y, as one row
 * across the four. Each bone's two keys are mixed by its own factor and transposed into such rows;
 * the matrices are then worked out together and transposed back, bone by bone. All eight key
 * pointers are read, so a caller with fewer bones has to repeat one.
 */
#include "engine/scene/animation/KeyStep.h"

#include <cstring>

namespace QZ3D
{
namespace
{
// One number of each of the four bones; or four numbers of one of them, until they are transposed.
using Four = BoneRow;
using Block = std::array<Four, 4>;

void Transpose(Block& block)
{
    QZ3D::Transpose(block[0], block[1], block[2], block[3]);
}

// Four numbers in a row of a key.
Four Load(const MatrixParts& key, size_t offset)
{
    Four numbers;
    std::memcpy(&numbers, reinterpret_cast<const std::byte*>(&key) + offset, sizeof numbers);
    return numbers;
}

Block Mix(const std::array<KeyStep, 4>& steps, size_t offset)
{
    Block mixed;
    for (size_t i = 0; i < 4; ++i)
    {
        Four from = Load(*steps[i].From, offset);
        mixed[i] = from + (Load(*steps[i].To, offset) - from) * steps[i].Factor;
    }
    Transpose(mixed);
    return mixed;
}

// As quaternions whose length is not 1.
Block Turn(const std::array<KeyStep, 4>& steps)
{
    Block from, to;
    for (size_t i = 0; i < 4; ++i)
    {
        from[i] = Load(*steps[i].From, offsetof(MatrixParts, Rotation));
        to[i] = Load(*steps[i].To, offsetof(MatrixParts, Rotation));
    }
    Transpose(from);
    Transpose(to);
    Four factor{steps[0].Factor, steps[1].Factor, steps[2].Factor, steps[3].Factor};
    Four cosine = from[0] * to[0] + from[1] * to[1] + from[2] * to[2] + from[3] * to[3];
    // A quaternion and its negative are the same rotation, so a negative cosine turns the sign of
    // the second: at -0.8 EvenOut gets 0.8 and `to` is subtracted.
    Four shortWay = cosine < 0.0f ? Four{} - 1.0f : Four{} + 1.0f;
    Four even = EvenOut(factor, cosine * shortWay);
    Block turned;
    for (size_t i = 0; i < 4; ++i)
    {
        turned[i] = from[i] * (1.0f - even) + to[i] * even * shortWay;
    }
    return turned;
}
}

std::array<qzBoneMatrix, 4> PlaceFourBones(const std::array<KeyStep, 4>& steps)
{
    static_assert(sizeof(MatrixParts) == 10 * sizeof(float) && offsetof(glm::quat, x) == 0);
    auto [x, y, z, w] = Turn(steps);
    // A load takes four floats, but scale and position have three: the first takes the float
    // behind it along, the second the float before it, and both extra rows go unused.
    auto [scaleX, scaleY, scaleZ, unused] = Mix(steps, offsetof(MatrixParts, Scale));
    auto [before, moveX, moveY, moveZ] = Mix(steps, offsetof(MatrixParts, Translation) - sizeof(float));

    // Makes up for the length that Turn leaves: x, y, z, w of 0, 0, 2, 2 give 0.25 here and 1 for
    // zz, a quarter turn about z.
    Four twice = 2.0f / (x * x + y * y + z * z + w * w);
    Four xx = x * x * twice, yy = y * y * twice, zz = z * z * twice;
    Four xy = x * y * twice, xz = x * z * twice, yz = y * z * twice;
    Four wx = w * x * twice, wy = w * y * twice, wz = w * z * twice;
    std::array<Block, 3> rows{{
        {(1.0f - yy - zz) * scaleX, (xy - wz) * scaleY, (xz + wy) * scaleZ, moveX},
        {(xy + wz) * scaleX, (1.0f - xx - zz) * scaleY, (yz - wx) * scaleZ, moveY},
        {(xz - wy) * scaleX, (yz + wx) * scaleY, (1.0f - xx - yy) * scaleZ, moveZ},
    }};
    std::array<qzBoneMatrix, 4> bones;
    for (size_t row = 0; row < 3; ++row)
    {
        Transpose(rows[row]);
        for (size_t bone = 0; bone < 4; ++bone)
        {
            bones[bone].Rows[row] = std::bit_cast<glm::vec4>(rows[row][bone]);
        }
    }
    return bones;
}
}
