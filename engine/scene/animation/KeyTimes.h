#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace QZ3D
{
// Between a key and the next one, by a factor from 0 to below 1.
struct KeyPlace
{
    size_t Key;
    float Factor;
};

// Where a time lies among ascending ones; before or behind all of them it counts as the first. There are two at least.
// `guess` is tried first.
KeyPlace FindKey(std::span<const uint32_t> times, uint32_t time, size_t guess = 0);
}
