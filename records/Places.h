#pragma once

#include <cmath>

// Maps reach so far from their middle, each way.
constexpr float MapReach = 256;

inline bool IsOnMap(float x, float z)
{
    return std::fabs(x) <= MapReach && std::fabs(z) <= MapReach;
}
