/*
 * Translates a ModelBlend into the blend factors and alpha test of a pass, by a table with one row
 * for each mode.
 */
#include "Show/asset/ModelBlend.h"

#include "engine/scene/material/gfxPass.h"

using namespace QZ3D;

// The mode is the row number, so the rows must keep the order of the enumerators; a new mode needs
// its row at the same position.
constexpr struct
{
    gfxBlend Source, Target;
    gfxCompare AlphaTest;
} BlendTable[] = {
    {gfxBlend::One, gfxBlend::Zero, gfxCompare::Never},
    {gfxBlend::One, gfxBlend::Zero, gfxCompare::GreaterEqual},
    {gfxBlend::SourceAlpha, gfxBlend::InverseSourceAlpha, gfxCompare::Never},
    {gfxBlend::One, gfxBlend::One, gfxCompare::Never},
    {gfxBlend::SourceAlpha, gfxBlend::One, gfxCompare::Never},
    {gfxBlend::Factor, gfxBlend::One, gfxCompare::Never},
    {gfxBlend::Factor, gfxBlend::InverseFactor, gfxCompare::Never},
};

void SetBlend(gfxPassState& state, ModelBlend blend)
{
    // Files can carry any number, which must not index past the table.
    if (size_t(blend) < std::size(BlendTable))
    {
        constexpr uint32_t alphaRef = 16;
        const auto& entry = BlendTable[size_t(blend)];
        state.SourceBlend = entry.Source;
        state.TargetBlend = entry.Target;
        state.AlphaTest = entry.AlphaTest;
        state.AlphaRef = alphaRef;
    }
}
