/*
 * Finds the pair of keys around a time without wrapping it, and searches only when the guessed key
 * does not enclose it.
 */
#include "engine/scene/animation/KeyTimes.h"

#include <algorithm>

namespace QZ3D
{
static bool Encloses(std::span<const uint32_t> times, size_t key, uint32_t time)
{
    return key + 1 < times.size() && times[key] <= time && time < times[key + 1];
}

KeyPlace FindKey(std::span<const uint32_t> times, uint32_t time, size_t guess)
{
    size_t key = guess;
    if (!Encloses(times, key, time))
    {
        // The first time above the given one ends the pair, so of equal times the last is the key
        // and the divisor stays above 0.
        size_t next = size_t(std::upper_bound(times.begin(), times.end(), time) - times.begin());
        if (next == 0 || next == times.size())
        {
            return {0, 0.0f};
        }
        key = next - 1;
    }
    return {key, float(time - times[key]) / float(times[key + 1] - times[key])};
}
}
