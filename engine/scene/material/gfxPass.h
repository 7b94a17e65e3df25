#pragma once

#include "engine/gfx/Codes.h"
#include "engine/gfx/gfxRenderer.h"
#include "engine/math/Transform.h"

#include <functional>
#include <optional>
#include <vector>

namespace QZ3D
{
class gfxShaderConstant;

// How the stage of a texture combines colours or alpha.
struct gfxCombiner
{
    gfxTextureOp Operation;
    gfxTextureArgument First, Second;
};

struct gfxTextureUnit
{
    gfxTexture* Texture = nullptr;
    gfxAddress AddressU = gfxAddress::Wrap, AddressV = gfxAddress::Wrap, AddressW = gfxAddress::Wrap;
    gfxFilter MinFilter = gfxFilter::Point, MagFilter = gfxFilter::Point, MipFilter = gfxFilter::None;
    uint32_t MaxAnisotropy = 1;
    gfxTexCoordGen TexCoordGen = gfxTexCoordGen::Vertex;
    uint32_t TexCoordIndex = 0;
    uint32_t TransformCount = 0; // so many coordinates go through the matrix
    glm::mat4 Matrix = IdentityMatrix;
    gfxCombiner Colour{gfxTextureOp::Modulate, gfxTextureArgument::Texture, gfxTextureArgument::Current};
    gfxCombiner Alpha{gfxTextureOp::SelectArgument1, gfxTextureArgument::Texture, gfxTextureArgument::Current};
};

struct gfxPassState
{
    gfxFillMode FillMode = gfxFillMode::Solid;

    gfxFogMode FogMode = gfxFogMode::Off;
    D3DCOLOR FogColour = 0;
    float FogDensity = 1.0f, FogStart = 0.0f, FogEnd = 1.0f;

    bool ZEnable = true, ZWrite = true;
    gfxCompare ZFunc = gfxCompare::LessEqual;

    bool StencilEnable = false;
    gfxCompare StencilFunc = gfxCompare::Always;
    uint32_t StencilRef = 0, StencilMask = 0xFFFFFFFF;
    gfxStencilOp StencilFail = gfxStencilOp::Keep, StencilZFail = gfxStencilOp::Keep, StencilPass = gfxStencilOp::Keep;

    gfxBlend SourceBlend = gfxBlend::One, TargetBlend = gfxBlend::Zero; // these two together: no blending
    D3DCOLOR BlendFactor = 0xFFFFFFFF;
    gfxCompare AlphaTest = gfxCompare::Never; // no test
    uint32_t AlphaRef = 0;

    std::optional<Rect> ClipRect;
    bool MultisampleAA = true;
};

// A value for one constant of the pass's shaders, asked for whenever the pass is applied.
struct gfxConstantBinding
{
    gfxShaderConstant* Constant;
    std::function<const void*()> GetData;
    uint32_t ElementCount = 1;
};

struct gfxDrawRange
{
    gfxPrimitive PrimitiveType = gfxPrimitive::TriangleList;
    int32_t BaseVertexIndex = 0;
    uint32_t StartIndex = 0;
    uint32_t StartVertex = 0;
    uint32_t VertexCount = 0;
    uint32_t PrimitiveCount = 0;
};

// How to draw a mesh once: all states of the device. It owns nothing of what it points to.
struct gfxPass
{
    gfxCull CullMode = gfxCull::CounterClockwise;

    // Lighting by the fixed functions; a vertex shader does its own.
    bool LightingEnable = false;
    D3DCOLOR Ambient = 0xFFFFFFFF, Diffuse = 0xFFFFFFFF, Emissive = 0, Specular = 0;
    float SpecularPower = 0.0f;
    uint32_t ColourSources = 0; // gfxColourSource
    D3DCOLOR AmbientLight = 0;
    std::vector<const gfxLight*> Lights; // the first eight count

    // Null: the fixed functions.
    gfxVertexShader* VertexShader = nullptr;
    gfxPixelShader* PixelShader = nullptr;
    std::vector<gfxConstantBinding> Constants;

    std::vector<gfxTextureUnit> TextureUnits; // the first eight count
    gfxPassState State;
    std::optional<gfxDrawRange> DrawRange; // in place of what the entity draws

    // Hands everything to the renderer for the next draws, and the constants to the shaders.
    void Apply(gfxRenderer& renderer) const;
    // Only what animations change: the textures and their matrices.
    void ApplyTextures(gfxRenderer& renderer) const;
    void ApplyDrawRange(qzRenderOp& op) const;

private:
    void ApplyLighting(gfxRenderer& renderer) const;
    void ApplyTextureUnits(gfxRenderer& renderer) const;
    void ApplyCombiners(gfxRenderer& renderer) const;
    void ApplyState(gfxRenderer& renderer) const;
    uint32_t CountTextureUnits() const;
};

// A pass like this one, without its lights.
gfxPass ClonePass(const gfxPass& pass);
}
