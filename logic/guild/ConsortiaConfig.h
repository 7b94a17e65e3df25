#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/guild/ConsortiaRules.h"
#include "logic/guild/ConsortiaText.h"

// The rules of guilds, and what buildings are called.
class ConsortiaConfig final : public GameManager, public ConsortiaRules, public Singleton<ConsortiaConfig>
{
public:
    void SetUp() override;

    const ConsortiaText& GetTexts() const { return Texts; }
    std::u16string GetBuildingName(BuildingKind kind) const;
    // What it is for, or what it does on that level.
    std::u16string DescribeBuilding(BuildingKind kind, uint8_t level) const;

private:
    ConsortiaText Texts;
};
