#pragma once

#include "platform/d3d9/D3d9Types.h"

#include <array>

// The render states, with the values that a new device has.
struct RenderStates
{
    RenderStates();

    uint32_t operator[](D3DRENDERSTATETYPE state) const { return Values[state]; }
    uint32_t& operator[](D3DRENDERSTATETYPE state) { return Values[state]; }

private:
    std::array<uint32_t, D3DRS_COUNT> Values = {};
};
