#pragma once

#include "platform/d3d9/ProgramKey.h"

// The values that programs read, as std140 lays them out. Matrices are copied as they are.

// Any program may read any of them: keep a buffer of sufficient size bound to each.
enum UniformBinding : uint32_t
{
    DrawBinding,
    TextureBinding,
    LightBinding,
    VertexConstantBinding, // GameShader::GetConstants of the vertex shader
    PixelConstantBinding
};

using Float4 = std::array<float, 4>;

struct DrawBlock
{
    D3DMATRIX WorldView;
    D3DMATRIX Projection;
    Float4 Viewport;   // x, y, width, height
    Float4 PixelShift; // x, y: leads pixel centres to whole numbers
    D3DCOLORVALUE FogColour;
    D3DCOLORVALUE TextureFactor;
    float FogEnd;
    float FogScale;
    float AlphaReference; // 0 to 255
    float Unused;

    void SetViewport(const D3DVIEWPORT9& viewport);
    void SetFogRange(float start, float end);
};

struct TextureBlock
{
    std::array<D3DMATRIX, TextureStageCount> Transforms;
};

// Only fixed functions with lighting read it.
struct LightBlock
{
    static constexpr uint32_t LightCount = 8;

    // Places and directions are in camera space.
    struct Light
    {
        D3DCOLORVALUE Diffuse;
        Float4 Position;    // w: 0 for a directional light
        Float4 Direction;   // where it shines to; w: range
        Float4 Attenuation; // w: falloff from the inner to the outer cone
        Float4 Cone;        // cosines of half the inner and half the outer angle
    };

    D3DCOLORVALUE Ambient; // of the scene
    D3DCOLORVALUE MaterialDiffuse;
    D3DCOLORVALUE MaterialAmbient;
    D3DCOLORVALUE MaterialEmissive;
    std::array<Light, LightCount> Lights;
    uint32_t Count;
    uint32_t Unused[3];

    // Lights that are off are null.
    void Set(const D3DMATERIAL9& material, D3DCOLOR ambient, const std::array<const D3DLIGHT9*, LightCount>& lights,
             const D3DMATRIX& view);
};
