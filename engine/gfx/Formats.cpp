/*
 * Translates formats between the engine's codes and Direct3D's through one table of pairs. Both
 * functions search it from the top, one by the Engine member and the other by the Device member,
 * and answer with the other half of the row. A format added to the table therefore works in both
 * directions at once, and one that is not in it becomes Unknown.
 */
#include "engine/gfx/Formats.h"

#include <algorithm>
#include <iterator>

namespace QZ3D
{
struct FormatPair
{
    gfxFormat Engine;
    D3DFORMAT Device;
};
// The rows may stand in any order because values are compared, not places. If a value stood twice
// on one side, the first row would win.
static constexpr FormatPair Formats[] = {
    {gfxFormat::L8, D3DFMT_L8},
    {gfxFormat::L16, D3DFMT_L16},
    {gfxFormat::A8, D3DFMT_A8},
    {gfxFormat::A4L4, D3DFMT_A4L4},
    {gfxFormat::A8L8, D3DFMT_A8L8},
    {gfxFormat::R5G6B5, D3DFMT_R5G6B5},
    {gfxFormat::A4R4G4B4, D3DFMT_A4R4G4B4},
    {gfxFormat::A1R5G5B5, D3DFMT_A1R5G5B5},
    {gfxFormat::R8G8B8, D3DFMT_R8G8B8},
    {gfxFormat::A8R8G8B8, D3DFMT_A8R8G8B8},
    {gfxFormat::A8B8G8R8, D3DFMT_A8B8G8R8},
    {gfxFormat::A2R10G10B10, D3DFMT_A2R10G10B10},
    {gfxFormat::A2B10G10R10, D3DFMT_A2B10G10R10},
    {gfxFormat::DXT1, D3DFMT_DXT1},
    {gfxFormat::DXT2, D3DFMT_DXT2},
    {gfxFormat::DXT3, D3DFMT_DXT3},
    {gfxFormat::DXT4, D3DFMT_DXT4},
    {gfxFormat::DXT5, D3DFMT_DXT5},
    {gfxFormat::A16B16G16R16F, D3DFMT_A16B16G16R16F},
    {gfxFormat::A32B32G32R32F, D3DFMT_A32B32G32R32F},
    {gfxFormat::X8R8G8B8, D3DFMT_X8R8G8B8},
    {gfxFormat::X8B8G8R8, D3DFMT_X8B8G8R8},
    {gfxFormat::A16B16G16R16, D3DFMT_A16B16G16R16},
    {gfxFormat::R3G3B2, D3DFMT_R3G3B2},
    {gfxFormat::R16F, D3DFMT_R16F},
    {gfxFormat::R32F, D3DFMT_R32F},
};

D3DFORMAT ToD3DFormat(gfxFormat format)
{
    auto found = std::ranges::find(Formats, format, &FormatPair::Engine);
    return found == std::end(Formats) ? D3DFMT_UNKNOWN : found->Device;
}

gfxFormat FromD3DFormat(D3DFORMAT format)
{
    auto found = std::ranges::find(Formats, format, &FormatPair::Device);
    return found == std::end(Formats) ? gfxFormat::Unknown : found->Engine;
}
}
