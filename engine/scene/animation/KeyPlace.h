#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace QZ3D
{
// Between a key and the next one, by a factor from 0 to below 1.
struct KeyPlace
{
    size_t Key = 0;
    float Factor = 0.0f;
};

// The times ascend and start anew with the last one. A time that no two of them enclose is at the first.
KeyPlace FindKey(std::span<const uint32_t> times, uint32_t time);
}
