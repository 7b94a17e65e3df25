#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <array>
#include <cstdint>
#include <map>

// How a player's figure stands in windows, by the kind of its model.
class UIModelConfig final : public Singleton<UIModelConfig>
{
public:
    UIModelConfig();

    enum class Window
    {
        Attributes, // of the player; also where he tries things on
        Team
    };
    struct Placement
    {
        float Scale = 0, OffsetY = 0;
    };
    // Null for a kind that the window's table does not have.
    const Placement* Find(Window window, uint32_t kind) const;

private:
    std::array<std::map<uint32_t, Placement>, 2> Placements; // by window
};
