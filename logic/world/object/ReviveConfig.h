#pragma once

#include "Lib_Base/Inc/XMLBase.h"
#include "records/DeathRecords.h"

#include <map>

// The prices of revivals.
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
