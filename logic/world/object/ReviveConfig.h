#pragma once

#include "Lib_Base/Inc/XMLBase.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>

// Where and how the player gets up again.
enum class ReviveMode : uint8_t
{
    SafePlace,
    Here,
    HereStronger
};
constexpr size_t ReviveModeCount = 3;

// What it costs.
class ReviveConfig
{
public:
    ReviveConfig(); // from the game folder
    explicit ReviveConfig(const XMLBase& table);

    // In copper, when he has done so that many times. From the last number of the table on, it stays the same.
    uint32_t GetPrice(ReviveMode mode, uint32_t count) const;

private:
    std::array<std::map<uint32_t, uint32_t>, ReviveModeCount> Prices; // by count
};
