#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace QZ3D
{
// A place between a key and the next.
struct KeyPlace
{
    size_t Key = 0;
    float Factor = 0.0f; // 0 at the key, below 1
};

// The times ascend and `time` lies before the last one. A time that no two keys enclose gives the first key. `guess`
// is tried first: channels that move together mostly have their keys at the same times.
KeyPlace FindKey(std::span<const uint32_t> times, uint32_t time, size_t guess = 0);
}
