#pragma once

#include "engine/scene/animation/KeyPlace.h"
#include "engine/scene/animation/KeyStep.h"

#include <cstdint>
#include <vector>

namespace QZ3D
{
// The time of bones and nodes counts in these.
constexpr uint32_t TicksPerSecond = 4800;
constexpr uint32_t ToTicks(uint32_t milliseconds)
{
    return uint32_t(uint64_t(milliseconds) * TicksPerSecond / 1000);
}

enum class qzTrackMode
{
    Nearest, // jumps halfway between two keys
    Smooth   // scale, rotation and position go over, each in its own way
};

// How a bone or a node moves within its parent during one animation. It starts anew with its last key.
class qzAnimationTrack
{
public:
    explicit qzAnimationTrack(qzTrackMode mode) : Mode(mode) {}

    // In the order of their times, the first at 0.
    void AddKey(uint32_t ticks, const glm::mat4& matrix);
    uint32_t GetLength() const { return Times.empty() ? 0 : Times.back(); }

    // Two steps, for tracks with keys at the same times share the first. Without keys nothing moves.
    KeyPlace Find(uint32_t ticks) const { return FindKey(Times, ticks); }
    KeyStep GetStep(const KeyPlace& place) const
    {
        static constexpr MatrixParts unmoved;
        const MatrixParts* from = Keys.empty() ? &unmoved : &Keys[place.Key];
        const MatrixParts* to = place.Key + 1 < Keys.size() ? from + 1 : from;
        return {from, to, Mode == qzTrackMode::Smooth ? place.Factor : float(place.Factor > 0.5f)};
    }
    bool HasTimesOf(const qzAnimationTrack& other) const { return Times == other.Times; }

    MatrixParts Sample(uint32_t ticks) const;

private:
    qzTrackMode Mode;
    std::vector<uint32_t> Times;
    std::vector<MatrixParts> Keys;
};
}
