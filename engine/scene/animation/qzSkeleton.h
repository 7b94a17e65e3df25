#pragma once

#include "engine/scene/animation/qzAnimationTrack.h"
#include "engine/scene/animation/qzBoneMatrix.h"

#include <span>
#include <vector>

namespace QZ3D
{
// A billboard bone faces the camera, all of it or but for one of its axes.
enum class qzBillboard : uint8_t
{
    None,
    Free,
    AroundX,
    AroundY,
    AroundZ
};

constexpr uint32_t NoBone = 0xFFFFFFFF;

struct qzBone
{
    uint32_t Parent = NoBone; // before or behind it in the skeleton
    glm::mat4 InverseBindPose = IdentityMatrix;
    qzBillboard Billboard = qzBillboard::None;
    std::vector<qzAnimationTrack> Tracks; // one for each animation; without one it moves with its parent
};

// What all models of one kind share: the bones and how they move. A controller for each model holds its pose.
class qzSkeleton
{
public:
    // A parent that is no bone, or a circle of parents, counts as none.
    explicit qzSkeleton(std::vector<qzBone> bones);

    size_t GetBoneCount() const { return Bones.size(); }
    // Those of the first bone.
    uint32_t GetAnimationCount() const;
    uint32_t GetLength(uint32_t animation) const; // in ticks; 0 when there is no such animation
    bool HasBillboards() const;

    // `facing` turns what looks along z towards the camera; only billboards need it. `pose` has room for every bone and
    // gets the way from the model at rest to where the bone has moved it.
    void Pose(uint32_t animation, uint32_t ticks, const glm::mat3& facing, std::span<qzBoneMatrix> pose) const;
    // Between two animations: factor 0 is the first, 1 the second.
    void PoseBlended(uint32_t from, uint32_t to, float factor, uint32_t ticks, const glm::mat3& facing,
                     std::span<qzBoneMatrix> pose) const;
};
}
