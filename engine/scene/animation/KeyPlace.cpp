/*
 * Wraps a time by the last key and finds the pair around it by binary search: with times 0, 100
 * and 300, time 450 becomes 150, which is key 1 and factor 0.25.
 */
#include "engine/scene/animation/KeyPlace.h"

#include <algorithm>

namespace QZ3D
{
KeyPlace FindKey(std::span<const uint32_t> times, uint32_t time)
{
    // The modulo below needs a last time above 0.
    if (times.empty() || times.back() == 0)
    {
        return {};
    }
    time %= times.back();
    size_t next = size_t(std::upper_bound(times.begin(), times.end(), time) - times.begin());
    if (next == 0 || next == times.size())
    {
        return {};
    }
    uint32_t before = times[next - 1];
    return {next - 1, float(time - before) / float(times[next] - before)};
}
}
