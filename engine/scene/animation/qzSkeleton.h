#pragma once

#include "engine/scene/animation/qzAnimationTrack.h"
#include "engine/scene/animation/qzBoneMatrix.h"

#include <span>
#include <vector>

namespace QZ3D
{
// Whether a bone turns towards the camera: with all of its axes, or with all but one.
enum class qzBillboard : uint8_t
{
    None,
    Free,
    KeepX,
    KeepY,
    KeepZ
};

constexpr uint32_t NoBone = 0xFFFFFFFF;
constexpr size_t MaxBones = 81; // the registers of a vertex shader hold no more

struct qzBone
{
    uint32_t Parent = NoBone; // may stand behind it
    glm::mat4 InverseBindPose = IdentityMatrix;
    qzBillboard Billboard = qzBillboard::None;
    std::vector<qzAnimationTrack> Tracks; // one for each animation; without one the bone stays with its parent
};

// Of an animation.
struct qzMoment
{
    uint32_t Animation = 0;
    uint32_t Ticks = 0;
};

// What all models of one kind share: the bones and how they move. The pose of a single model is in its controller.
class qzSkeleton
{
public:
    // A parent that does not exist counts as none, and so does one that closes a circle. Bones beyond MaxBones move no
    // skin: a line in the log says so.
    explicit qzSkeleton(std::vector<qzBone> bones);

    size_t GetBoneCount() const { return Bones.size(); }
    bool HasBillboards() const { return Billboards; }
    // As many as the first bone has.
    uint32_t GetAnimationCount() const;
    // 0 when there is no such animation.
    uint32_t GetLength(uint32_t animation) const;

    // Writes for each bone how it moves the skin from the bind pose; there is room for all. `facing` turns billboards
    // towards the camera.
    void Pose(const qzMoment& moment, const glm::mat3& facing, std::span<qzBoneMatrix> pose) const;
    // Factor 0 is the first one, 1 the second.
    void PoseBlended(const qzMoment& first, const qzMoment& second, float factor, const glm::mat3& facing,
                     std::span<qzBoneMatrix> pose) const;

private:
    struct Bone
    {
        uint32_t Parent;
        qzBillboard Billboard;
        MatrixParts Rest; // within the parent
        qzBoneMatrix InverseBindPose;
        std::vector<qzAnimationTrack> Tracks;
    };

    void SortByParents(std::vector<qzBone>& bones);
    std::vector<MatrixParts> PackKeys(uint32_t animation, size_t& room) const;
    void PlaceWithinParents(const qzMoment& moment, std::span<qzBoneMatrix> places) const;
    void PlaceBones(const qzMoment& moment, const glm::mat3& facing, std::span<qzBoneMatrix> places) const;
    void ApplyBindPose(std::span<qzBoneMatrix> places) const;

    std::vector<Bone> Bones;
    std::vector<uint32_t> Order; // parents first
    // By animation: the keys of all bones, time by time, so that a pose reads two rows. Empty when some bones have
    // theirs at other times, and once all rows would take far more room than the keys.
    std::vector<std::vector<MatrixParts>> Rows;
    bool Billboards = false;
};
}
