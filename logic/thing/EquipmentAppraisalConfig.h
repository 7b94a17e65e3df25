#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/AttributeBlock.h"

#include <map>
#include <optional>

// What appraisal finds in equipment, and what it costs. The level is that from which a piece can be worn.
class EquipmentAppraisalConfig final : public GameManager, public Singleton<EquipmentAppraisalConfig>
{
public:
    void SetUp() override;

    // The stars that many points are worth; 0 for none.
    uint16_t GetStarNum(uint32_t points) const;
    // Nothing for a level that cannot be appraised.
    std::optional<uint32_t> GetAppraisalMoney(uint16_t level) const;
    // For each point.
    double GetAttributeAddition(uint16_t level, AttributeKind kind) const;

private:
    std::map<uint32_t, uint16_t> Stars; // by the fewest points
    std::map<uint16_t, uint32_t> Prices;
    std::map<uint16_t, AttributeBlock> Additions;
};
