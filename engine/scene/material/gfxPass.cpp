/*
 * Carries the settings of a pass over to the renderer, which keeps them until the next pass sets
 * its own. Apply therefore also resets what this pass does not use: spare lights, textures and
 * combiners are switched off, not skipped. The shaders decide the path: lighting is set only
 * without a vertex shader, combiners only without a pixel shader. ApplyTextures can run again
 * alone after Apply, and ApplyDrawRange changes the draw itself, not the renderer.
 */
#include "engine/scene/material/gfxPass.h"

#include "engine/gfx/gfxShader.h"

#include <algorithm>

namespace QZ3D
{
gfxPass ClonePass(const gfxPass& pass)
{
    // The copy is shallow: textures, shaders and constants are the same objects that the first
    // pass points to.
    gfxPass clone = pass;
    clone.Lights.clear();
    return clone;
}

void gfxPass::Apply(gfxRenderer& renderer) const
{
    for (const gfxConstantBinding& binding : Constants)
    {
        // The data is fetched at each Apply, so a binding can follow a value that changes between
        // draws.
        binding.Constant->SetData(binding.GetData(), binding.ElementCount);
    }
    renderer.SetCullMode(CullMode);
    renderer.SetVertexShader(VertexShader);
    renderer.SetPixelShader(PixelShader);
    if (!VertexShader)
    {
        ApplyLighting(renderer);
    }
    ApplyTextureUnits(renderer);
    if (!PixelShader)
    {
        ApplyCombiners(renderer);
    }
    ApplyState(renderer);
}

void gfxPass::ApplyLighting(gfxRenderer& renderer) const
{
    renderer.SetLightingEnable(LightingEnable);
    // Without lighting the material and the lights are left as they were, for they do not count.
    if (!LightingEnable)
    {
        return;
    }
    renderer.SetMaterial(Ambient, Diffuse, Specular, Emissive, SpecularPower, ColourSources);
    renderer.SetAmbient(AmbientLight);
    for (uint32_t i = 0; i < gfxRenderState::LightCount; ++i)
    {
        // With two lights the slots from 2 up get null, or lights of an earlier pass would go on
        // shining.
        renderer.SetLight(i, i < Lights.size() ? Lights[i] : nullptr);
    }
}

uint32_t gfxPass::CountTextureUnits() const
{
    // Units beyond the renderer's stages are ignored, which also keeps the loops below within both
    // limits.
    return uint32_t(std::min<size_t>(TextureUnits.size(), gfxRenderer::StageCount));
}

void gfxPass::ApplyTextures(gfxRenderer& renderer) const
{
    for (uint32_t i = 0; i < CountTextureUnits(); ++i)
    {
        const gfxTextureUnit& unit = TextureUnits[i];
        renderer.SetTexture(i, unit.Texture);
        // A vertex shader works out its own coordinates, so the count is 0 and the matrix has no
        // effect.
        renderer.SetTextureTransform(i, VertexShader ? 0 : unit.TransformCount, unit.Matrix);
    }
}

void gfxPass::ApplyTextureUnits(gfxRenderer& renderer) const
{
    ApplyTextures(renderer);
    for (uint32_t i = 0; i < CountTextureUnits(); ++i)
    {
        const gfxTextureUnit& unit = TextureUnits[i];
        renderer.SetTextureAddress(i, unit.AddressU, unit.AddressV, unit.AddressW);
        renderer.SetTextureFilter(i, unit.MinFilter, unit.MagFilter, unit.MipFilter);
        renderer.SetMaxAnisotropy(i, unit.MaxAnisotropy);
        renderer.SetTexCoordIndex(i, unit.TexCoordIndex);
        renderer.SetTexCoordGen(i, VertexShader ? gfxTexCoordGen::Vertex : unit.TexCoordGen);
    }
    // Starts where the units end, so that no texture of an earlier pass stays bound.
    for (uint32_t i = CountTextureUnits(); i < gfxRenderer::StageCount; ++i)
    {
        renderer.SetTexture(i, nullptr);
    }
}

void gfxPass::ApplyCombiners(gfxRenderer& renderer) const
{
    static constexpr gfxCombiner disabled{gfxTextureOp::Disable, gfxTextureArgument::Texture,
                                          gfxTextureArgument::Current};
    // Goes through the stages, not the units: with two units, stages 0 and 1 take theirs and those
    // from 2 up are disabled.
    for (uint32_t i = 0; i < gfxRenderer::StageCount; ++i)
    {
        const gfxCombiner& colour = i < TextureUnits.size() ? TextureUnits[i].Colour : disabled;
        const gfxCombiner& alpha = i < TextureUnits.size() ? TextureUnits[i].Alpha : disabled;
        renderer.SetColorOp(i, colour.Operation, colour.First, colour.Second);
        renderer.SetAlphaOp(i, alpha.Operation, alpha.First, alpha.Second);
    }
}

void gfxPass::ApplyState(gfxRenderer& renderer) const
{
    renderer.SetFillMode(State.FillMode);
    renderer.SetFog(State.FogMode, State.FogColour, State.FogDensity, State.FogStart, State.FogEnd);
    renderer.SetZEnable(State.ZEnable);
    renderer.SetZWrite(State.ZWrite);
    renderer.SetZFunc(State.ZFunc);
    renderer.SetStencilEnable(State.StencilEnable);
    renderer.SetStencilFunc(State.StencilFunc);
    renderer.SetStencilRef(State.StencilRef);
    renderer.SetStencilMask(State.StencilMask);
    renderer.SetStencilFail(State.StencilFail);
    renderer.SetStencilZFail(State.StencilZFail);
    renderer.SetStencilPass(State.StencilPass);
    // The switch is set in both cases, or the clipping of an earlier pass would last. The
    // rectangle matters only when it is on.
    renderer.SetClipRectEnable(State.ClipRect.has_value());
    if (State.ClipRect)
    {
        renderer.SetClipRect(*State.ClipRect);
    }
    renderer.SetBlend(State.SourceBlend, State.TargetBlend);
    renderer.SetBlendFactor(State.BlendFactor);
    renderer.SetAlphaTest(State.AlphaTest, State.AlphaRef);
    renderer.SetMultisampleAA(State.MultisampleAA);
}

// Runs on an op that the entity has filled: it replaces the range and the primitive type but
// leaves the mesh. Without a range the op stays as it is.
void gfxPass::ApplyDrawRange(qzRenderOp& op) const
{
    if (!DrawRange)
    {
        return;
    }
    op.PrimitiveType = DrawRange->PrimitiveType;
    op.BaseVertexIndex = DrawRange->BaseVertexIndex;
    op.StartIndex = DrawRange->StartIndex;
    op.StartVertex = DrawRange->StartVertex;
    op.VertexCount = DrawRange->VertexCount;
    op.PrimitiveCount = DrawRange->PrimitiveCount;
}
}
