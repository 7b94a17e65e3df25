#pragma once

#include "engine/scene/animation/KeyPlace.h"
#include "engine/scene/animation/KeyStep.h"

#include <algorithm>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace QZ3D
{
// The time of bones and nodes counts in these.
constexpr uint32_t TicksPerSecond = 4800;
constexpr uint32_t ToTicks(uint32_t milliseconds)
{
    return uint32_t(uint64_t(milliseconds) * TicksPerSecond / 1000);
}
constexpr uint32_t ToMilliseconds(uint32_t ticks)
{
    return uint32_t(uint64_t(ticks) * 1000 / TicksPerSecond);
}

enum class qzTrackMode
{
    Nearest, // jumps halfway between two keys
    Smooth   // scale, rotation and position go over, each in its own way
};

// A place of a bone or a node within its parent.
struct qzTrackKey
{
    uint32_t Ticks;
    glm::mat4 Matrix;
};

// How a bone or a node moves within its parent during one animation. It starts anew with its last key.
class qzAnimationTrack
{
public:
    // In the order of their times, the first at 0.
    explicit qzAnimationTrack(qzTrackMode mode, const std::vector<qzTrackKey>& keys = {});

    // Has only these of the keys, and shares them with this one, as copies do.
    qzAnimationTrack GetPart(size_t firstKey, size_t keyCount) const;

    // Including the keys that only other parts have.
    std::span<const MatrixParts> GetSharedKeys() const { return Keys->Places; }
    size_t GetKeyCount() const { return Times.size(); }
    const MatrixParts& GetKey(size_t key) const { return Places[key]; }
    uint32_t GetLength() const { return Times.empty() ? 0 : Times.back(); }
    // Plays only this part of the track, again and again.
    void SetLoop(uint32_t startTicks, uint32_t endTicks)
    {
        LoopStart = startTicks;
        LoopEnd = endTicks;
    }

    KeyPlace Find(uint32_t ticks) const
    {
        return FindKey(Times, LoopStart < LoopEnd ? LoopStart + ticks % (LoopEnd - LoopStart) : ticks);
    }
    float GetFactor(const KeyPlace& place) const
    {
        return Mode == qzTrackMode::Smooth ? place.Factor : float(place.Factor > 0.5f);
    }
    // Without keys nothing moves.
    KeyStep GetStep(uint32_t ticks) const
    {
        static constexpr MatrixParts unmoved;
        KeyPlace place = Find(ticks);
        const MatrixParts* from = Times.empty() ? &unmoved : Places + place.Key;
        return {from, place.Key + 1 < Times.size() ? from + 1 : from, GetFactor(place)};
    }

    // Whether both go from key to key at the same times and in the same way.
    bool HasPaceOf(const qzAnimationTrack& other) const
    {
        return Mode == other.Mode && LoopStart == other.LoopStart && LoopEnd == other.LoopEnd &&
               std::ranges::equal(Times, other.Times);
    }

    MatrixParts Sample(uint32_t ticks) const;

private:
    struct KeyList
    {
        std::vector<uint32_t> Times;
        std::vector<MatrixParts> Places;
    };

    qzTrackMode Mode;
    uint32_t LoopStart = 0, LoopEnd = 0; // the same: the whole track
    std::shared_ptr<const KeyList> Keys;
    std::span<const uint32_t> Times; // of the keys that are its own
    const MatrixParts* Places;
};
}
