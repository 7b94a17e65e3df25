/*
 * Splits each key's matrix into its parts once, so that sampling only mixes them, and lets parts
 * of a track share one list of keys.
 */
#include "engine/scene/animation/qzAnimationTrack.h"

namespace QZ3D
{
qzAnimationTrack::qzAnimationTrack(qzTrackMode mode, const std::vector<qzTrackKey>& keys) : Mode(mode)
{
    auto list = std::make_shared<KeyList>();
    list->Times.reserve(keys.size());
    list->Places.reserve(keys.size());
    glm::quat rotation = IdentityRotation;
    for (const auto& [ticks, matrix] : keys)
    {
        list->Times.push_back(ticks);
        list->Places.push_back(DecomposeMatrix(matrix, rotation));
        rotation = list->Places.back().Rotation;
    }
    // Taken before the list is moved away; the arrays stay where they are, so both views hold as
    // long as Keys does.
    Times = list->Times;
    Places = list->Places.data();
    Keys = std::move(list);
}

qzAnimationTrack qzAnimationTrack::GetPart(size_t firstKey, size_t keyCount) const
{
    // The copy holds the list too, so the part may outlive this track. The range counts within
    // this track's own keys and must lie inside them.
    qzAnimationTrack part = *this;
    part.Times = Times.subspan(firstKey, keyCount);
    part.Places = Places + firstKey;
    return part;
}

MatrixParts qzAnimationTrack::Sample(uint32_t ticks) const
{
    KeyStep step = GetStep(ticks);
    return Interpolate(*step.From, *step.To, step.Factor);
}
}
