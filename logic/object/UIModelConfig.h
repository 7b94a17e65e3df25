#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>
#include <map>

// How a player's figure stands in the window with his attributes, by the kind of its model.
class UIModelConfig final : public Singleton<UIModelConfig>
{
public:
    UIModelConfig();

    struct Placement
    {
        float Scale = 0, OffsetY = 0;
    };
    // Null for a kind that the table does not have.
    const Placement* Find(uint32_t kind) const;

private:
    std::map<uint32_t, Placement> Placements;
};
