#pragma once

#include <cstdint>

namespace QZ3D
{
struct gfxPassState;
}

// How a part of a model mixes with what is behind it. Files carry these numbers, so a value may lie outside the list.
enum class ModelBlend : uint32_t
{
    Opaque,
    AlphaTest,
    Transparent,
    Add,
    AddByAlpha,
    // Only in effects, whose frames have a colour.
    AddByColour,
    MixByColour
};

// Leaves everything else of the state, and all of it for an unknown number.
void SetBlend(QZ3D::gfxPassState& state, ModelBlend blend);
