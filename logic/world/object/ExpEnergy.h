#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <array>
#include <cstdint>

// The experience and energy that the levels from 1 to 100 ask for.
class ExpEnergy final : public Singleton<ExpEnergy>
{
public:
    ExpEnergy();

    // The experience at which the level ends. 0 and all levels above have that of the last one.
    uint32_t GetLevelExp(uint32_t level) const;

private:
    std::array<uint32_t, 100> NextExp{};
};
