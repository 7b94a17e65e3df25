#pragma once

#include "engine/math/Transform.h"

#include <cstddef>
#include <cstdint>
#include <vector>

namespace QZ3D
{
// The time of bones and nodes counts in these.
constexpr uint32_t TicksPerSecond = 4800;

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

    // Without keys nothing moves. `place` is where the last search ended, for this track or one with keys at the same
    // times: it saves the search.
    MatrixParts Sample(uint32_t ticks, size_t& place) const;

private:
    qzTrackMode Mode;
    std::vector<uint32_t> Times;
    std::vector<MatrixParts> Keys;
};
}
