#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>
#include <map>
#include <string>

// What the player reads of how close two players are.
class RelationCfg final : public Singleton<RelationCfg>
{
public:
    RelationCfg();

    // Empty below the first step.
    std::u16string GetText(int32_t friendliness) const;

private:
    std::map<int32_t, std::u16string> Steps; // by what they begin with
};
