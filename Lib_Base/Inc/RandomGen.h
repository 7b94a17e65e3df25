#pragma once

#include <cstdint>

namespace nsTool
{
// Random numbers of the operating system; the same ones in each run of a game that is repeatable. Logic thread only.
class RandomGen
{
public:
    static uint32_t Next();

    // From 0 to max - 1; 0 when max is 0.
    static uint32_t Random(uint32_t max) { return uint32_t(uint64_t(Next()) * max >> 32); }

    // From 0 to max.
    static float RandomFloat(float max) { return float(Next() / 4294967295.0 * max); }
};
}
