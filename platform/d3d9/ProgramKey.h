#pragma once

#include "platform/d3d9/D3d9Types.h"

#include <array>
#include <cstdint>
#include <type_traits>

constexpr uint32_t TextureStageCount = 8;

enum class FogKind : uint8_t
{
    None,
    Vertex, // behind a vertex shader its FOG output
    Table
};

// The states of one texture stage that choose a program, as they were set. A new one is switched off.
struct TextureStageKey
{
    uint8_t ColourOperation = D3DTOP_DISABLE;
    uint8_t ColourArgument1 = D3DTA_TEXTURE;
    uint8_t ColourArgument2 = D3DTA_CURRENT;
    uint8_t AlphaOperation = D3DTOP_DISABLE;
    uint8_t AlphaArgument1 = D3DTA_TEXTURE;
    uint8_t AlphaArgument2 = D3DTA_TEXTURE;
    uint8_t CoordinateSet = 0;
    uint8_t Generation = 0;     // D3DTSS_TCI >> 16
    uint8_t TransformCount = 0; // D3DTTFF_COUNT1 to COUNT4, or none
    uint8_t Projected = 0;

    bool operator==(const TextureStageKey&) const = default;
};

// The states that choose a program; all others reach it through the uniform blocks. It starts with the device's first
// values. States that a combination does not look at may have any value: equal programs are made once all the same.
struct ProgramKey
{
    std::array<TextureStageKey, TextureStageCount> Stages = {
        {{D3DTOP_MODULATE, D3DTA_TEXTURE, D3DTA_CURRENT, D3DTOP_SELECTARG1}}};
    std::array<uint8_t, 8> CoordinateSizes = {}; // components of each TEXCOORD element, 0 without one
    uint8_t PositionT = 0;                       // the declaration has POSITIONT
    uint8_t Lighting = 1;
    uint8_t DiffuseSource = D3DMCS_MATERIAL; // all three D3DMCS_MATERIAL while D3DRS_COLORVERTEX is off
    uint8_t AmbientSource = D3DMCS_MATERIAL;
    uint8_t EmissiveSource = D3DMCS_MATERIAL;
    FogKind Fog = FogKind::None;
    uint8_t AlphaFunction = D3DCMP_ALWAYS; // ALWAYS while the test is off

    bool operator==(const ProgramKey&) const = default;
};
// No gaps: it is hashed as it lies in memory.
static_assert(std::has_unique_object_representations_v<ProgramKey>);
