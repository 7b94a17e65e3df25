#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>

// What a guild builds with: wood, ore, crystals and food, in this order.
struct ResourceSet : std::array<uint32_t, 4>
{
    bool IsShortOf(const ResourceSet& cost) const
    {
        return !std::ranges::equal(*this, cost, std::ranges::greater_equal());
    }
};
