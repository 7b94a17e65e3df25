#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "records/ThingRecord.h"

#include <map>
#include <vector>

class XMLBase;

// What it takes to make equipment stronger, step by step.
class BaseConsolidateInfo : public Singleton<BaseConsolidateInfo>
{
public:
    struct Level
    {
        uint8_t Probability = 0; // of a hundred
        uint32_t Energy = 0, Money = 0;
    };
    struct UpperLimit
    {
        uint32_t ThingID = 0, ThingNum = 0;
    };

    // In place of what was there. A table that is not whole counts as none.
    bool Read(const XMLBase& file);
    bool Load();

    // The price and the chance of that level, from 1 to 15, for equipment of that type. Null for one that there is not.
    const Level* FindLevel(uint32_t type, uint32_t level) const;
    // The material that raises the limit of a piece to that level.
    const UpperLimit* FindUpperLimit(uint32_t level) const;

private:
    static constexpr size_t LevelCount = EquipmentRecord::MostConso;

    bool ReadLevels(const XMLBase& file);
    bool ReadUpperLimits(const XMLBase& file);

    std::map<uint32_t, std::vector<Level>> Levels; // by type
    std::vector<UpperLimit> UpperLimits;
};
