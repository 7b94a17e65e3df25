#pragma once

#include "engine/scene/animation/KeyPlace.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace QZ3D
{
enum class qzKeyMode
{
    Step,   // each key holds until the next
    Linear, // whole numbers are rounded down
    Nearest // jumps halfway between two keys
};

// A value of an effect over time: a number or a vector. It starts anew with its last key.
template <typename Value>
struct qzKeyTrack
{
    std::vector<uint32_t> Times; // milliseconds, ascending
    std::vector<Value> Values;
    qzKeyMode Mode = qzKeyMode::Linear;

    // Nothing when there are no keys. Times without a value of their own have the last one.
    std::optional<Value> Sample(uint32_t milliseconds) const
    {
        if (Times.empty() || Values.empty())
        {
            return {};
        }
        KeyPlace place = FindKey(Times, milliseconds);
        const Value& value = Values[std::min(place.Key, Values.size() - 1)];
        const Value& next = Values[std::min(place.Key + 1, Values.size() - 1)];
        switch (Mode)
        {
        case qzKeyMode::Linear: return Mix(value, next, place.Factor);
        case qzKeyMode::Nearest: return place.Factor <= 0.5f ? value : next;
        default: return value;
        }
    }

private:
    static Value Mix(const Value& value, const Value& next, float factor)
    {
        if constexpr (std::is_integral_v<Value>)
        {
            return Value(double(value) + (double(next) - double(value)) * double(factor));
        }
        else
        {
            return value + (next - value) * factor;
        }
    }
};
}
