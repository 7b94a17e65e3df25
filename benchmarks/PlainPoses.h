/*
 * Poses figures from flat arrays and times it. The constructor lays out the keys and gives each
 * figure its own starting tick; PoseAll then moves every clock on and lets Pose blend two
 * neighbouring keys for each bone. PosePlainly repeats that once for each iteration.
 */
#pragma once

#include "tests/Crowd.h"

#include <benchmark/benchmark.h>

// The poses of a crowd out of packed arrays: without a scene, and without drawing anything.
class PlainPoses
{
public:
    explicit PlainPoses(uint32_t count) : Ticks(count), Bones(count * Crowd::BoneCount)
    {
        for (uint32_t kind = 0; kind < Crowd::KindCount; ++kind)
        {
            for (uint32_t key = 0; key < Crowd::KeyCount; ++key)
            {
                for (uint32_t bone = 0; bone < Crowd::BoneCount; ++bone)
                {
                    Keys.push_back(Crowd::GetKey(kind, bone, key));
                }
            }
        }
        for (uint32_t i = 0; i < count; ++i)
        {
            Ticks[i] = i * 177;
        }
        for (uint32_t i = 0; i < Crowd::BoneCount; ++i)
        {
            Parents.push_back(Crowd::GetParent(i));
        }
    }

    void PoseAll()
    {
        for (size_t i = 0; i < Ticks.size(); ++i)
        {
            Ticks[i] += 77;
            // The remainder stays below the last key's time, so the first key is at most KeyCount
            // - 2 and the next one still belongs to the same kind.
            Pose(i, Ticks[i] % ((Crowd::KeyCount - 1) * Crowd::TicksPerKey));
        }
        benchmark::ClobberMemory();
    }

private:
    void Pose(size_t character, uint32_t ticks)
    {
        size_t firstKey = character % Crowd::KindCount * Crowd::KeyCount + ticks / Crowd::TicksPerKey;
        const QZ3D::MatrixParts* keys = &Keys[firstKey * Crowd::BoneCount];
        const QZ3D::MatrixParts* nextKeys = keys + Crowd::BoneCount;
        float factor = float(ticks % Crowd::TicksPerKey) / float(Crowd::TicksPerKey);
        QZ3D::qzBoneMatrix* bones = &Bones[character * Crowd::BoneCount];
        for (uint32_t i = 0; i < Crowd::BoneCount; ++i)
        {
            bones[i] = PlaceBone(keys[i], nextKeys[i], factor);
            if (Parents[i] != QZ3D::NoBone)
            {
                // The parent's matrix must be finished by now, so parents have to stand before
                // their children in the table.
                bones[i] = Multiply(bones[i], bones[Parents[i]]);
            }
        }
        // A loop of its own, because children need their parent's matrix without the inverse bind
        // pose.
        for (uint32_t i = 0; i < Crowd::BoneCount; ++i)
        {
            bones[i] = Multiply(InverseBindPoses[i], bones[i]);
        }
    }

    // PlaceFourBones for a single one.
    static QZ3D::qzBoneMatrix PlaceBone(const QZ3D::MatrixParts& from, const QZ3D::MatrixParts& to, float factor)
    {
        float cosine = glm::dot(from.Rotation, to.Rotation);
        float even = QZ3D::EvenOut(factor, std::abs(cosine));
        // A quaternion and its negative are the same rotation, so a negative cosine flips the
        // second one to turn the shorter way: even 0.25 gives 0.75 from - 0.25 to.
        glm::quat turned = from.Rotation * (1.0f - even) + to.Rotation * std::copysign(even, cosine);
        return QZ3D::ToBoneMatrix(
            {glm::mix(from.Scale, to.Scale, factor), turned, glm::mix(from.Translation, to.Translation, factor)});
    }

    std::vector<QZ3D::MatrixParts> Keys; // by kind, time, bone
    std::vector<uint32_t> Ticks, Parents;
    std::array<QZ3D::qzBoneMatrix, Crowd::BoneCount> InverseBindPoses;
    std::vector<QZ3D::qzBoneMatrix> Bones;
};

// The baseline of whoever shows so many figures.
template <uint32_t Count>
void PosePlainly(benchmark::State& state)
{
    PlainPoses poses(Count);
    for (auto _ : state)
    {
        poses.PoseAll();
    }
}
