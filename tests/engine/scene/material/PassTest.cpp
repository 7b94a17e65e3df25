/*
 * Checks that the settings of a material pass arrive at the Direct3D device as the right calls
 * with the right values. Draw applies a pass, draws a mesh and returns the calls recorded
 * meanwhile as text. The test first draws a plain pass as a known starting point, then one that
 * differs from it in many settings, and looks for each expected call. At last it goes back and
 * forth between both, to see that neither depends on what was drawn before.
 */
#include "engine/scene/material/gfxMaterial.h"
#include "tests/engine/gfx/RendererTest.h"

#include <bit>

using namespace QZ3D;

namespace
{
class PassTest : public RendererTest
{
protected:
    // What the device is told for a draw with this pass.
    Calls Draw(const gfxPass& pass)
    {
        // Throws away what was recorded before, such as the creation of textures, so that the
        // result holds the calls of this draw alone.
        Take();
        pass.Apply(*Renderer);
        Renderer->Draw({.Mesh = Mesh.get()});
        return Take();
    }

    // Positions alone are enough, since the calls are of interest here and not the picture.
    std::unique_ptr<gfxMesh> Mesh =
        MakeMesh({{gfxElementType::Float3, gfxElementUsage::Position}}, std::vector<glm::vec3>(3));
};

TEST_F(PassTest, EverythingReachesTheDevice)
{
    gfxPass plain;
    // Both passes are lit and have two units, as the second is copied from this one. These
    // settings are therefore not among the expected changes.
    plain.LightingEnable = true;
    plain.TextureUnits.resize(2);
    Draw(plain);
    // The pass holds the address of the light, so the light must live until the last draw.
    const gfxLight sun{.Type = gfxLightType::Directional};
    auto texture = CreateTexture(1, 1, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
    gfxPass pass = plain;
    pass.CullMode = gfxCull::Clockwise;
    pass.AmbientLight = 0xFF102030;
    pass.Lights = {&sun};
    // Unit 1 and not 0, so that a call with a fixed or wrong stage number would be noticed. Unit 0
    // stays without a texture.
    pass.TextureUnits[1] = {
        .Texture = texture.get(),
        .AddressU = gfxAddress::Mirror,
        .AddressV = gfxAddress::Clamp,
        .MagFilter = gfxFilter::Linear,
        .MipFilter = gfxFilter::Point,
        .MaxAnisotropy = 4,
        .TexCoordGen = gfxTexCoordGen::CameraNormal,
        .TexCoordIndex = 1,
        .TransformCount = 2,
        .Colour = {gfxTextureOp::Add, gfxTextureArgument::Diffuse, gfxTextureArgument::Texture},
        .Alpha = {gfxTextureOp::Modulate, gfxTextureArgument::Texture, gfxTextureArgument::Diffuse}};
    // The values are chosen to differ from those of the plain pass, since a setting that stays the
    // same need not be sent again.
    pass.State = {.FillMode = gfxFillMode::Wireframe,
                  .FogMode = gfxFogMode::PerVertex,
                  .FogColour = 0xFF405060,
                  .FogStart = 2.0f,
                  .FogEnd = 3.0f,
                  .ZWrite = false,
                  .ZFunc = gfxCompare::Equal,
                  .StencilEnable = true,
                  .StencilFunc = gfxCompare::Greater,
                  .StencilRef = 3,
                  .StencilMask = 0xF,
                  .StencilFail = gfxStencilOp::Zero,
                  .StencilZFail = gfxStencilOp::Invert,
                  .StencilPass = gfxStencilOp::Replace,
                  .SourceBlend = gfxBlend::SourceAlpha,
                  .TargetBlend = gfxBlend::InverseSourceAlpha,
                  .BlendFactor = 0x80FFFFFF,
                  .AlphaTest = gfxCompare::GreaterEqual,
                  .AlphaRef = 16,
                  .ClipRect = Rect{1, 2, 11, 22},
                  .MultisampleAA = false};
    Calls sent = Draw(pass);

    // Lists what must be among the calls, in no particular order. Further calls are allowed, for
    // instance those that follow from a change without being named here.
    Calls expected;
    // Render states are 32-bit integers for Direct3D. The fog distances are floats and have to be
    // passed by their bits: a conversion would send 2 instead of the pattern of 2.0f.
    for (auto [state, value] :
         std::initializer_list<std::pair<D3DRENDERSTATETYPE, uint32_t>>{{D3DRS_CULLMODE, D3DCULL_CW},
                                                                        {D3DRS_AMBIENT, 0xFF102030},
                                                                        {D3DRS_FILLMODE, D3DFILL_WIREFRAME},
                                                                        {D3DRS_FOGENABLE, 1},
                                                                        {D3DRS_FOGCOLOR, 0xFF405060},
                                                                        {D3DRS_FOGSTART, std::bit_cast<uint32_t>(2.0f)},
                                                                        {D3DRS_FOGEND, std::bit_cast<uint32_t>(3.0f)},
                                                                        {D3DRS_ZWRITEENABLE, 0},
                                                                        {D3DRS_ZFUNC, D3DCMP_EQUAL},
                                                                        {D3DRS_STENCILENABLE, 1},
                                                                        {D3DRS_STENCILFUNC, D3DCMP_GREATER},
                                                                        {D3DRS_STENCILREF, 3},
                                                                        {D3DRS_STENCILMASK, 0xF},
                                                                        {D3DRS_STENCILFAIL, D3DSTENCILOP_ZERO},
                                                                        {D3DRS_STENCILZFAIL, D3DSTENCILOP_INVERT},
                                                                        {D3DRS_STENCILPASS, D3DSTENCILOP_REPLACE},
                                                                        {D3DRS_SRCBLEND, D3DBLEND_SRCALPHA},
                                                                        {D3DRS_DESTBLEND, D3DBLEND_INVSRCALPHA},
                                                                        {D3DRS_TEXTUREFACTOR, 0x80FFFFFF},
                                                                        {D3DRS_ALPHAFUNC, D3DCMP_GREATEREQUAL},
                                                                        {D3DRS_ALPHAREF, 16},
                                                                        {D3DRS_MULTISAMPLEANTIALIAS, 0}})
    {
        expected.push_back(Call("SetRenderState", state, value));
    }
    // The minifying filter is missing here because the pass leaves it as it was.
    for (auto [state, value] :
         std::initializer_list<std::pair<D3DSAMPLERSTATETYPE, uint32_t>>{{D3DSAMP_ADDRESSU, D3DTADDRESS_MIRROR},
                                                                         {D3DSAMP_ADDRESSV, D3DTADDRESS_CLAMP},
                                                                         {D3DSAMP_MAGFILTER, D3DTEXF_LINEAR},
                                                                         {D3DSAMP_MIPFILTER, D3DTEXF_POINT},
                                                                         {D3DSAMP_MAXANISOTROPY, 4}})
    {
        expected.push_back(Call("SetSamplerState", 1, state, value));
    }
    // The way to generate coordinates and the index of the set share one value, the index in its
    // low bits, hence the combination with 1. The first alpha argument is not listed: the texture
    // is what Direct3D has there by default.
    for (auto [state, value] : std::initializer_list<std::pair<D3DTEXTURESTAGESTATETYPE, uint32_t>>{
             {D3DTSS_TEXCOORDINDEX, D3DTSS_TCI_CAMERASPACENORMAL | 1},
             {D3DTSS_TEXTURETRANSFORMFLAGS, 2},
             {D3DTSS_COLOROP, D3DTOP_ADD},
             {D3DTSS_COLORARG1, D3DTA_DIFFUSE},
             {D3DTSS_COLORARG2, D3DTA_TEXTURE},
             {D3DTSS_ALPHAOP, D3DTOP_MODULATE},
             {D3DTSS_ALPHAARG2, D3DTA_DIFFUSE}})
    {
        expected.push_back(Call("SetTextureStageState", 1, state, value));
    }
    // Direct3D takes a viewport as a corner and a size, while the clip rectangle has two corners:
    // from 1, 2 to 11, 22 gives 10 by 20. The light takes slot 0 and has to be both set and
    // enabled.
    expected.insert(expected.end(),
                    {"SetMaterial", Call("SetLight", 0, D3DLIGHT_DIRECTIONAL), Call("LightEnable", 0, 1),
                     Call("SetTexture", 1, 1), Call("SetViewport", 1, 2, 10, 20)});
    // Searching call by call names each one that is missing, where a comparison of whole lists
    // would just say that they differ.
    for (const std::string& call : expected)
    {
        EXPECT_TRUE(std::find(sent.begin(), sent.end(), call) != sent.end()) << call;
    }

    // Another pass leaves nothing of it behind.
    Draw(plain);
    // Equal lists, in the same order, mean that the plain pass has put back each setting. Had it
    // left one behind, a renderer that skips unchanged states would not send it again, and this
    // list would be shorter than the first.
    EXPECT_EQ(Draw(pass), sent);
}
}
