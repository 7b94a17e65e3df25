#pragma once

#include "platform/d3d9/D3d9.h"

#include <epoxy/gl.h>

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <type_traits>
#include <vector>

// What the device and its OpenGL programs share. A program is chosen by a vertex shader or none, a pixel shader or
// none, and a ProgramKey; everything else that a program reads stands in the uniform blocks below.

constexpr uint32_t TextureStageCount = 8;
constexpr uint32_t LightCount = 8;

// The vertex attribute that an element of a declaration feeds; -1 when no program can read it. D3DCOLOR arrives in the
// order red, green, blue, alpha from 0 to 1, every other type with its plain values.
int GetAttributeLocation(D3DDECLUSAGE usage, uint32_t usageIndex);

enum class FogKind : uint8_t
{
    None,
    Vertex, // behind a vertex shader its FOG output
    Table
};

// The states of one texture stage that choose a program, as they were set.
struct TextureStageKey
{
    uint8_t ColourOperation = D3DTOP_DISABLE;
    uint8_t ColourArgument1 = D3DTA_TEXTURE;
    uint8_t ColourArgument2 = D3DTA_CURRENT;
    uint8_t AlphaOperation = D3DTOP_DISABLE;
    uint8_t AlphaArgument1 = D3DTA_TEXTURE;
    uint8_t AlphaArgument2 = D3DTA_CURRENT;
    uint8_t CoordinateSet = 0;
    uint8_t Generation = 0;     // D3DTSS_TCI >> 16
    uint8_t TransformCount = 0; // D3DTTFF_COUNT1 to COUNT4, or none
    uint8_t Projected = 0;

    bool operator==(const TextureStageKey&) const = default;
};

// Only bytes without gaps, so that it is compared and hashed as it lies in memory. States that a combination does not
// look at may have any value: equal programs are made once all the same.
struct ProgramKey
{
    std::array<TextureStageKey, TextureStageCount> Stages;
    std::array<uint8_t, 8> CoordinateSizes = {}; // components of each TEXCOORD element, 0 without one
    uint8_t PositionT = 0;                       // the declaration has POSITIONT
    uint8_t Lighting = 0;
    uint8_t DiffuseSource = D3DMCS_MATERIAL; // all three D3DMCS_MATERIAL while D3DRS_COLORVERTEX is off
    uint8_t AmbientSource = D3DMCS_MATERIAL;
    uint8_t EmissiveSource = D3DMCS_MATERIAL;
    FogKind Fog = FogKind::None;
    uint8_t AlphaFunction = D3DCMP_ALWAYS; // ALWAYS while the test is off

    bool operator==(const ProgramKey&) const = default;
};
static_assert(std::has_unique_object_representations_v<ProgramKey>);

// Uniform buffer bindings. Every program may read any of them: keep all of them bound.
enum UniformBinding : uint32_t
{
    DrawBinding,           // DrawBlock
    TextureBinding,        // TextureBlock
    LightBinding,          // LightBlock
    VertexConstantBinding, // GameShader::GetConstants of the vertex shader
    PixelConstantBinding
};

// The blocks lie in memory as std140 wants them; matrices are copied as they are.
struct DrawBlock
{
    D3DMATRIX WorldView;
    D3DMATRIX Projection;
    std::array<float, 4> Viewport;   // x, y, width, height
    std::array<float, 4> PixelShift; // x, y: see SetViewport
    std::array<float, 4> FogColour;
    std::array<float, 4> TextureFactor;
    float FogEnd;
    float FogScale; // see SetFogRange
    float AlphaReference; // 0 to 255
    float Unused;

    // Direct3D has pixel centres on whole numbers: the shift leads them there.
    void SetViewport(const D3DVIEWPORT9& viewport);
    void SetFogRange(float start, float end);
};

struct TextureBlock
{
    std::array<D3DMATRIX, TextureStageCount> Transforms;
};

struct LightBlock
{
    struct Light
    {
        std::array<float, 4> Diffuse;
        std::array<float, 4> Position;    // in camera space; w: 0 for a directional light
        std::array<float, 4> Direction;   // in camera space, towards what is lit; w: range
        std::array<float, 4> Attenuation; // three factors; w: falloff
        std::array<float, 4> Cone;        // cosine of half the inner and outer angle; z: 1 for a spot
    };
    std::array<float, 4> Ambient; // of the scene
    std::array<float, 4> MaterialDiffuse;
    std::array<float, 4> MaterialAmbient;
    std::array<float, 4> MaterialEmissive;
    std::array<Light, LightCount> Lights;
    uint32_t Count;
    uint32_t Unused[3];

    // Lights that are off are null.
    void Set(const D3DMATERIAL9& material, D3DCOLOR ambient, const std::array<const D3DLIGHT9*, LightCount>& lights,
             const D3DMATRIX& view);
};

std::array<float, 4> ToFloats(D3DCOLOR colour);

// Compiled code: the translated text of one stage and the table of its constants.
struct ShaderCode;

// A shader that the game brought, with the values of its constants as its uniform block holds them.
class GameShader
{
public:
    struct Range
    {
        size_t Begin, End; // bytes
    };

    uint32_t GetId() const { return Id; } // never used twice
    const ShaderCode& GetCode() const { return *Code; }
    std::span<const std::byte> GetConstants() const { return Constants; } // may be empty
    // The part of the constants that was written since the last call; empty when Begin is End. At first it is all.
    Range TakeChanges();

    // For the constant table.
    std::span<std::byte> Change(size_t offset, size_t size);

protected:
    explicit GameShader(std::shared_ptr<const ShaderCode> code);
    ~GameShader() = default;

private:
    std::shared_ptr<const ShaderCode> Code;
    std::vector<std::byte> Constants;
    Range Changed;
    uint32_t Id;
};

// Every IDirect3DVertexShader9 and IDirect3DPixelShader9 is one of these.
class GameVertexShader final : public IDirect3DVertexShader9, public GameShader
{
public:
    using GameShader::GameShader;
};

class GamePixelShader final : public IDirect3DPixelShader9, public GameShader
{
public:
    using GameShader::GameShader;
};

// Null when the code is damaged or belongs to the other stage.
Ref<GameVertexShader> MakeVertexShader(std::span<const std::byte> code);
Ref<GamePixelShader> MakePixelShader(std::span<const std::byte> code);
