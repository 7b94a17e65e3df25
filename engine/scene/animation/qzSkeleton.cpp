/*
 * Works out poses from the tracks of bones. The constructor lists parents before children in
 * Order, finds where each bone rests within its parent and packs the keys of animations whose
 * bones keep the same pace. A pose then takes three steps: each bone is placed within its parent,
 * the places are joined down the tree, and the inverse bind pose is applied. That comes last
 * because children need their parents' places without it.
 */
#include "engine/scene/animation/qzSkeleton.h"

#include "Lib_Base/Inc/Log.h"

#include <algorithm>
#include <glm/matrix.hpp>
#include <map>
#include <numeric>

namespace QZ3D
{
// Animations may have keys in common.
static size_t CountKeys(const std::vector<qzBone>& bones)
{
    std::map<const MatrixParts*, size_t> lists;
    for (const qzBone& bone : bones)
    {
        for (const qzAnimationTrack& track : bone.Tracks)
        {
            // Kept by address, so that a list shared by many tracks counts once.
            lists[track.GetSharedKeys().data()] = track.GetSharedKeys().size();
        }
    }
    return std::accumulate(lists.begin(), lists.end(), size_t(0),
                           [](size_t sum, const auto& list) { return sum + list.second; });
}

qzSkeleton::qzSkeleton(std::vector<qzBone> bones)
{
    if (bones.size() > MaxBones)
    {
        LogSys("a skeleton has %zu bones; only the first %zu move the skin", bones.size(), MaxBones);
    }
    // Comes before the loop, which uses each remaining parent as an index. The bones keep their
    // numbers; only Order is sorted.
    SortByParents(bones);
    // All animations together take from this. If just the first of 40 bones has a track, with 10
    // keys, there is room for 20 parts; the rows would need 400 and are not packed.
    size_t room = 2 * CountKeys(bones);
    for (qzBone& bone : bones)
    {
        glm::mat4 rest = glm::inverse(bone.InverseBindPose);
        if (bone.Parent != NoBone)
        {
            // The bone as seen from its parent: at x 5, with a parent at x 3 that neither turns
            // nor scales, it rests at x 2. Only tracks are moved out of `bones`, so parents
            // handled earlier can still be read.
            rest = Multiply(rest, bones[bone.Parent].InverseBindPose);
        }
        Billboards = Billboards || bone.Billboard != qzBillboard::None;
        Bones.push_back({bone.Parent, bone.Billboard, DecomposeMatrix(rest, IdentityRotation),
                         ToBoneMatrix(bone.InverseBindPose), std::move(bone.Tracks)});
    }
    for (uint32_t animation = 0; animation < GetAnimationCount(); ++animation)
    {
        Rows.push_back(PackKeys(animation, room));
    }
}

// Walks up from each bone to one that is placed already and places the way back down.
void qzSkeleton::SortByParents(std::vector<qzBone>& bones)
{
    enum State : uint8_t
    {
        New,
        OnTheWay,
        Placed
    };
    std::vector<State> states(bones.size(), New);
    std::vector<uint32_t> way;
    for (uint32_t start = 0; start < bones.size(); ++start)
    {
        uint32_t bone = start;
        while (bone < bones.size() && states[bone] == New)
        {
            states[bone] = OnTheWay;
            way.push_back(bone);
            bone = bones[bone].Parent;
        }
        // No bone is left on the way after a round, so meeting one closes a circle. The last of
        // the way then loses its parent: when 0 and 1 are each other's parents, the way is 0, 1,
        // bone 1 becomes a root and Order gets 1, 0.
        if (!way.empty() && (bone >= bones.size() || states[bone] == OnTheWay))
        {
            bones[way.back()].Parent = NoBone;
        }
        for (; !way.empty(); way.pop_back())
        {
            states[way.back()] = Placed;
            Order.push_back(way.back());
        }
    }
}

uint32_t qzSkeleton::GetAnimationCount() const
{
    return Bones.empty() ? 0 : uint32_t(Bones.front().Tracks.size());
}

uint32_t qzSkeleton::GetLength(uint32_t animation) const
{
    return animation < GetAnimationCount() ? Bones.front().Tracks[animation].GetLength() : 0;
}

static qzBoneMatrix FaceCamera(qzBillboard billboard, glm::mat3 facing)
{
    switch (billboard)
    {
    case qzBillboard::KeepX: facing[0] = AxisX; break;
    case qzBillboard::KeepY: facing[1] = AxisY; break;
    case qzBillboard::KeepZ: facing[2] = AxisZ; break;
    default: break;
    }
    return ToBoneMatrix(glm::mat4(facing));
}

std::vector<MatrixParts> qzSkeleton::PackKeys(uint32_t animation, size_t& room) const
{
    const qzAnimationTrack& first = Bones.front().Tracks[animation];
    const size_t size = first.GetKeyCount() * Bones.size();
    // A bone without this track fits any pace and repeats its rest place in each row.
    const auto isStill = [=](const Bone& bone) { return animation >= bone.Tracks.size(); };
    const auto allHave = [&](auto isLikeFirst)
    {
        return std::ranges::all_of(Bones, [&](const Bone& bone)
                                   { return isStill(bone) || isLikeFirst(bone.Tracks[animation]); });
    };
    if (size > room ||
        !allHave([&](const qzAnimationTrack& track) { return track.GetKeyCount() == first.GetKeyCount(); }))
    {
        return {};
    }
    room -= size; // the comparison takes its time, too
    if (!allHave([&](const qzAnimationTrack& track) { return track.HasPaceOf(first); }))
    {
        return {};
    }
    std::vector<MatrixParts> rows;
    rows.reserve(size);
    // Key k of bone b lands at k * Bones.size() + b, which PlaceWithinParents counts on.
    for (size_t key = 0; key < first.GetKeyCount(); ++key)
    {
        for (const Bone& bone : Bones)
        {
            rows.push_back(isStill(bone) ? bone.Rest : bone.Tracks[animation].GetKey(key));
        }
    }
    return rows;
}

// Four bones at a time; `getStep` tells where a bone is.
template <typename GetStep>
static void PlaceAll(std::span<qzBoneMatrix> places, GetStep getStep)
{
    for (size_t i = 0; i < places.size(); i += 4)
    {
        std::array<KeyStep, 4> steps;
        for (size_t k = 0; k < 4; ++k)
        {
            // The last bone fills up a group: six bones give 0 to 3 and then 4, 5, 5, 5, of which
            // two are copied.
            steps[k] = getStep(std::min(i + k, places.size() - 1));
        }
        std::array<qzBoneMatrix, 4> four = PlaceFourBones(steps);
        std::copy_n(four.begin(), std::min<size_t>(4, places.size() - i), &places[i]);
    }
}

void qzSkeleton::PlaceWithinParents(const qzMoment& moment, std::span<qzBoneMatrix> places) const
{
    const uint32_t animation = moment.Animation, ticks = moment.Ticks;
    if (animation < Rows.size() && !Rows[animation].empty())
    {
        const qzAnimationTrack& pace = Bones.front().Tracks[animation];
        // One search serves all bones, as packed ones share their times, mode and loop.
        KeyPlace place = pace.Find(ticks);
        size_t row = place.Key * Bones.size(), next = row + Bones.size();
        const MatrixParts* from = &Rows[animation][row];
        const MatrixParts* to = next < Rows[animation].size() ? from + Bones.size() : from;
        PlaceAll(places, [=, factor = pace.GetFactor(place)](size_t i) { return KeyStep{from + i, to + i, factor}; });
        return;
    }
    PlaceAll(places,
             [&](size_t i)
             {
                 const Bone& bone = Bones[i];
                 return animation < bone.Tracks.size() ? bone.Tracks[animation].GetStep(ticks)
                                                       : KeyStep{&bone.Rest, &bone.Rest, 0.0f};
             });
}

void qzSkeleton::PlaceBones(const qzMoment& moment, const glm::mat3& facing, std::span<qzBoneMatrix> places) const
{
    PlaceWithinParents(moment, places.first(Bones.size()));
    for (uint32_t i : Order)
    {
        const Bone& bone = Bones[i];
        if (bone.Billboard != qzBillboard::None)
        {
            // Turned first, so the bone turns about its own origin; its children follow, as they
            // read this place later.
            places[i] = Multiply(FaceCamera(bone.Billboard, facing), places[i]);
        }
        if (bone.Parent != NoBone)
        {
            places[i] = Multiply(places[i], places[bone.Parent]);
        }
    }
}

void qzSkeleton::ApplyBindPose(std::span<qzBoneMatrix> places) const
{
    for (size_t i = 0; i < Bones.size(); ++i)
    {
        places[i] = Multiply(Bones[i].InverseBindPose, places[i]);
    }
}

void qzSkeleton::Pose(const qzMoment& moment, const glm::mat3& facing, std::span<qzBoneMatrix> pose) const
{
    PlaceBones(moment, facing, pose);
    ApplyBindPose(pose);
}

void qzSkeleton::PoseBlended(const qzMoment& first, const qzMoment& second, float factor, const glm::mat3& facing,
                             std::span<qzBoneMatrix> pose) const
{
    static std::vector<qzBoneMatrix> target; // kept, so that a fade allocates nothing
    // All skeletons share it, so calls must follow one another and not overlap.
    target.resize(Bones.size());
    PlaceBones(first, facing, pose);
    PlaceBones(second, facing, target);
    for (size_t i = 0; i < Bones.size(); ++i)
    {
        MatrixParts to = DecomposeMatrix(ToMatrix(target[i]), IdentityRotation);
        // The blend happens in the model's space, not within the parents. The second place is
        // split first because its rotation is handed to the split of the first.
        MatrixParts from = DecomposeMatrix(ToMatrix(pose[i]), to.Rotation);
        pose[i] = ToBoneMatrix(Interpolate(from, to, factor));
    }
    ApplyBindPose(pose);
}
}
