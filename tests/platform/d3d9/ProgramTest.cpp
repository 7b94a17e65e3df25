/*
 * Draws a rectangle for each case through the fixed-function pipeline, in places with small
 * shaders beside it, and compares a pixel with a colour worked out by hand. A test sets what holds
 * for its cases first, then changes the few varying states in a loop, calls Paint and reads the
 * pixel back. States stay on the device between paints, so later steps of a test build on earlier
 * ones.
 */
#include "tests/platform/d3d9/ProgramTest.h"

#include <numbers>

namespace
{
TEST_F(ProgramTest, EveryTextureOperation)
{
    const std::pair<D3DTEXTUREOP, D3DCOLOR> cases[] = {
        {D3DTOP_SELECTARG1, 0x80C0E020},        {D3DTOP_SELECTARG2, 0x40A0C060},
        {D3DTOP_MODULATE, 0x2078A90C},          {D3DTOP_MODULATE2X, 0x40F1FF18},
        {D3DTOP_MODULATE4X, 0x81FFFF30},        {D3DTOP_ADD, 0xC0FFFF80},
        {D3DTOP_ADDSIGNED, 0x41E1FF00},         {D3DTOP_ADDSMOOTH, 0xA0E8F774},
        {D3DTOP_SUBTRACT, 0x40202000},          {D3DTOP_BLENDDIFFUSEALPHA, 0x50A8C850},
        {D3DTOP_BLENDTEXTUREALPHA, 0x60B0D040}, {D3DTOP_BLENDCURRENTALPHA, 0x48A4C458},
        {D3DTOP_BLENDFACTORALPHA, 0x70B8D830},  {D3DTOP_DOTPRODUCT3, 0xB2B2B2B2}};
    // Four different alphas tell the blend operations apart: 0x20 in the current colour, 0x40 in
    // the diffuse, 0x80 in the texture and 0xC0 in the factor. Red goes from 0xA0 towards 0xC0, so
    // the diffuse alpha gives 160 + 32 * 64 / 255 = 168, or 0xA8.
    Ref<IDirect3DTexture9> first = MakeTexture(1, {0x20FFFFFF});
    Ref<IDirect3DTexture9> second = MakeTexture(1, {0x80C0E020});
    Device->SetTexture(0, first.Get());
    Device->SetTexture(1, second.Get());
    Device->SetRenderState(D3DRS_TEXTUREFACTOR, 0xC0000000);
    SetStage(0, D3DTOP_SELECTARG1, D3DTA_TEXTURE, D3DTA_CURRENT, D3DTOP_SELECTARG1, D3DTA_TEXTURE);
    for (auto [operation, expected] : cases)
    {
        SetStage(1, operation, D3DTA_TEXTURE, D3DTA_DIFFUSE, operation, D3DTA_TEXTURE, D3DTA_DIFFUSE);
        Paint(0x40A0C060);
        EXPECT_TRUE(Near(GetPixel(), expected)) << "operation " << operation;
    }
}

TEST_F(ProgramTest, ChainOfStages)
{
    Ref<IDirect3DTexture9> textures[] = {MakeTexture(1, {0xFF80C0FF}), MakeTexture(1, {0x40FF0080}),
                                         MakeTexture(1, {0x10102030})};
    for (uint32_t i = 0; i < 3; ++i)
    {
        Device->SetTexture(i, textures[i].Get());
    }
    Device->SetRenderState(D3DRS_TEXTUREFACTOR, 0xC080FFFF);
    // The vertex colour 0x80FF8040 becomes 0x80806040 in stage 0, 0x80A04850 in stage 1, which
    // blends by the texture's alpha of 0x40, and 0x80B06880 in stage 2. Stages 1 and 2 have no
    // alpha operation, so 0x80 passes through.
    SetStage(0, D3DTOP_MODULATE, D3DTA_TEXTURE, D3DTA_CURRENT, D3DTOP_MODULATE, D3DTA_TEXTURE, D3DTA_CURRENT);
    SetStage(1, D3DTOP_BLENDTEXTUREALPHA, D3DTA_TEXTURE, D3DTA_CURRENT);
    SetStage(2, D3DTOP_ADD, D3DTA_TEXTURE, D3DTA_CURRENT);
    // Stage 3 is still disabled. Were stage 4 reached, it would turn the pixel white, having no
    // texture.
    SetStage(4, D3DTOP_SELECTARG1, D3DTA_TEXTURE, D3DTA_CURRENT, D3DTOP_SELECTARG1);
    Paint(0x80FF8040);
    EXPECT_TRUE(Near(GetPixel(), 0x80B06880)) << "the chain ends before a disabled stage";

    // Without a texture the stage reads opaque white.
    SetStage(3, D3DTOP_MODULATE, D3DTA_CURRENT, D3DTA_TFACTOR, D3DTOP_SELECTARG2, D3DTA_TEXTURE, D3DTA_TFACTOR);
    SetStage(4, D3DTOP_MODULATE, D3DTA_CURRENT, D3DTA_TEXTURE, D3DTOP_MODULATE, D3DTA_TEXTURE, D3DTA_CURRENT);
    Paint(0x80FF8040);
    EXPECT_TRUE(Near(GetPixel(), 0xC0586880));
}

TEST_F(ProgramTest, TextureCoordinates)
{
    // At the pixel that is looked at, x is 0.625, y 0.25, z 0.5, u 0.8125 and v 0.375.
    constexpr int pixelX = 13, pixelY = 3;
    constexpr D3DVECTOR toTheViewer = {0, 0, -1};
    struct Case
    {
        const char* Name;
        uint32_t Generation, Transform;
        D3DMATRIX Matrix;
        D3DVECTOR Normal;
        uint32_t Column, Row; // of the texel
    };
    // A texel spans a quarter, so u 0.8125 falls into column 3 and v 0.375 into row 1. The shift
    // makes u 1.0625, which wraps to column 0. A generated position has 1 as its fourth part,
    // hence the shift in the fourth row: 0.625 / 2 + 0.25 = 0.5625, column 2. The projection
    // divides 0.40625 and 0.3125 by z, 0.5. The reflection is computed at the corners, 1.5 away,
    // and interpolated: 0.625 / 1.5 = 0.417, column 1, where the pixel's own distance would give
    // 0.745 and column 2.
    const Case cases[] = {
        {"plain", 0, 0, {}, toTheViewer, 3, 1},
        {"shift in the third row", 0, D3DTTFF_COUNT2, {{{1}, {0, 1}, {0.25f, 0.5f}}}, toTheViewer, 0, 3},
        {"normal", D3DTSS_TCI_CAMERASPACENORMAL, 0, {}, {0.3f, 0.8f, 0}, 1, 3},
        {"position",
         D3DTSS_TCI_CAMERASPACEPOSITION,
         D3DTTFF_COUNT2,
         {{{0.5f}, {0, 0.5f}, {}, {0.25f}}},
         toTheViewer,
         2,
         0},
        {"projected position",
         D3DTSS_TCI_CAMERASPACEPOSITION,
         D3DTTFF_COUNT3 | D3DTTFF_PROJECTED,
         {{{0.25f}, {0, 0.25f}, {0.5f, 0.5f, 1}}},
         toTheViewer,
         3,
         2},
        {"reflection", D3DTSS_TCI_CAMERASPACEREFLECTIONVECTOR, 0, {}, toTheViewer, 1, 0},
        {"sphere map", D3DTSS_TCI_SPHEREMAP, 0, {}, toTheViewer, 2, 2}};
    std::vector<D3DCOLOR> texels(16);
    for (uint32_t i = 0; i < 16; ++i)
    {
        // Blue alone tells the texels apart, in steps of 16.
        texels[i] = 0xFF000000 | i * 16;
    }
    ShowTexture(MakeTexture(4, texels).Get());
    for (const Case& one : cases)
    {
        Device->SetTextureStageState(0, D3DTSS_TEXCOORDINDEX, one.Generation);
        Device->SetTextureStageState(0, D3DTSS_TEXTURETRANSFORMFLAGS, one.Transform);
        Device->SetTransform(D3DTS_TEXTURE0, one.Matrix);
        Paint(White, one.Normal);
        EXPECT_TRUE(Near(GetPixel(pixelX, pixelY), texels[one.Row * 4 + one.Column])) << one.Name;
    }
}

TEST_F(ProgramTest, VerticesWithoutColourAreWhite)
{
    constexpr D3DVERTEXELEMENT9 elements[] = {{0, 0, D3DDECLTYPE_FLOAT3, D3DDECLUSAGE_POSITION, 0},
                                              {0xFF, 0, D3DDECLTYPE_UNUSED, D3DDECLUSAGE_POSITION, 0}};
    // Leaves its vertices on stream 0. The next draw reads them again through a declaration
    // without colour, and its white has to cover 0x80102030.
    Paint(0x80102030);
    Device->SetVertexDeclaration(Device->CreateVertexDeclaration(elements).Get());
    Device->DrawPrimitive(D3DPT_TRIANGLESTRIP, 0, 2);
    EXPECT_EQ(GetPixel(), White);
}

TEST_F(ProgramTest, AlphaTest)
{
    // With an alpha of 128, against 127, 128 and 129.
    const std::pair<D3DCMPFUNC, std::array<bool, 3>> cases[] = {
        {D3DCMP_NEVER, {false, false, false}},      {D3DCMP_LESS, {false, false, true}},
        {D3DCMP_EQUAL, {false, true, false}},       {D3DCMP_LESSEQUAL, {false, true, true}},
        {D3DCMP_GREATER, {true, false, false}},     {D3DCMP_NOTEQUAL, {true, false, true}},
        {D3DCMP_GREATEREQUAL, {true, true, false}}, {D3DCMP_ALWAYS, {true, true, true}}};
    // The pixel's alpha stands on the left of the comparison: D3DCMP_LESS lets 128 pass against
    // 129 only. A pixel that fails leaves the black ground.
    Device->SetRenderState(D3DRS_ALPHATESTENABLE, true);
    for (const auto& shader : {Ref<IDirect3DPixelShader9>(),
                               MakePixelShader("float4 main(float4 colour : COLOR) : COLOR { return colour; }")})
    {
        Device->SetPixelShader(shader.Get());
        for (const auto& [function, passes] : cases)
        {
            Device->SetRenderState(D3DRS_ALPHAFUNC, function);
            for (uint32_t i = 0; i < passes.size(); ++i)
            {
                Device->SetRenderState(D3DRS_ALPHAREF, 127 + i);
                Paint(0x80FFFFFF);
                EXPECT_EQ(GetPixel(), passes[i] ? 0x80FFFFFF : Black)
                    << "function " << function << ", reference " << 127 + i << (shader ? ", shader" : "");
            }
        }
    }
}

TEST_F(ProgramTest, Fog)
{
    struct Case
    {
        const char* VertexShader; // writes the position four times as large, so that it lies at a depth of 4
        D3DRENDERSTATETYPE Mode;
        float Start, End;
        D3DCOLOR Expected; // white in red fog
    };
    constexpr const char* shaderWithFog =
        "float4 main(float4 p : POSITION, out float fog : FOG) : POSITION { fog = 0.25; return p * 4; }";
    constexpr const char* shaderWithoutFog = "float4 main(float4 p : POSITION) : POSITION { return p * 4; }";
    // Fog leaves (end - depth) / (end - start) of the white. At 0.5 between 0.25 and 0.75 that is
    // a half, so green and blue become 0x80. Equal start and end of 0 mean full fog. With a vertex
    // shader, the vertex mode takes its fog output, 0.25 or 0x40, and without one there is no fog;
    // the table mode ignores the output and uses the depth: (6 - 4) / (6 - 2).
    const Case cases[] = {{nullptr, D3DRS_FOGVERTEXMODE, 0.25f, 0.75f, 0xFFFF8080},
                          {nullptr, D3DRS_FOGTABLEMODE, 0.25f, 0.75f, 0xFFFF8080},
                          {nullptr, D3DRS_FOGVERTEXMODE, 0.6f, 0.7f, 0xFFFFFFFF},
                          {nullptr, D3DRS_FOGVERTEXMODE, 0, 0, 0xFFFF0000},
                          {shaderWithFog, D3DRS_FOGVERTEXMODE, 0, 0, 0xFFFF4040},
                          {shaderWithoutFog, D3DRS_FOGVERTEXMODE, 0, 0, 0xFFFFFFFF},
                          {shaderWithFog, D3DRS_FOGTABLEMODE, 2, 6, 0xFFFF8080}};
    Device->SetRenderState(D3DRS_FOGENABLE, true);
    // The alpha of 0 must not reach the picture: fog leaves the pixel's alpha alone.
    Device->SetRenderState(D3DRS_FOGCOLOR, 0x00FF0000);
    const Ref<IDirect3DPixelShader9> white = MakePixelShader("float4 main() : COLOR { return 1; }");
    for (const Case& one : cases)
    {
        Device->SetRenderState(D3DRS_FOGVERTEXMODE, one.Mode == D3DRS_FOGVERTEXMODE);
        Device->SetRenderState(D3DRS_FOGTABLEMODE, one.Mode == D3DRS_FOGTABLEMODE);
        SetFloatState(D3DRS_FOGSTART, one.Start);
        SetFloatState(D3DRS_FOGEND, one.End);
        Device->SetVertexShader(one.VertexShader ? MakeVertexShader(one.VertexShader).Get() : nullptr);
        for (IDirect3DPixelShader9* pixelShader : {static_cast<IDirect3DPixelShader9*>(nullptr), white.Get()})
        {
            Device->SetPixelShader(pixelShader);
            Paint();
            EXPECT_TRUE(Near(GetPixel(), one.Expected)) << "case " << &one - cases << (pixelShader ? ", shader" : "");
        }
    }
}

TEST_F(ProgramTest, Lights)
{
    // From the origin, each corner is 1.5 away and lies at an angle whose cosine is a third, to its own normal too.
    constexpr float pi = std::numbers::pi_v<float>;
    constexpr D3DCOLORVALUE orange = {1, 0.5f, 0, 1};
    // Half of theta has a cosine of 2/3 and half of phi, pi, one of 0. A corner with 1/3 lies
    // midway and gets half of the spot's light: 255 / 3 / 2 is 0x2B.
    const float theta = 2 * std::acos(2.0f / 3);
    // A directional light of length 3 has to count as a unit vector, and a range of 1.4 ends
    // before the corners.
    const std::pair<D3DLIGHT9, D3DCOLOR> cases[] = {
        {{D3DLIGHT_DIRECTIONAL, orange, {}, {}, {0, 0, 3}, 0, 0, 0, 0, 0, 0, 0}, 0x80FF8000},
        {{D3DLIGHT_DIRECTIONAL, orange, {}, {}, {0, 0, -1}, 0, 0, 0, 0, 0, 0, 0}, 0x80000000},
        {{D3DLIGHT_POINT, orange, {}, {}, {}, 2, 0, 1, 0, 0, 0, 0}, 0x80552B00},
        {{D3DLIGHT_POINT, orange, {}, {}, {}, 1.4f, 0, 1, 0, 0, 0, 0}, 0x80000000},
        {{D3DLIGHT_POINT, orange, {}, {}, {}, 2, 0, 0.5f, 1, 0.4444f, 0, 0}, 0x801C0E00}, // 0.5 + 1.5 + 1
        {{D3DLIGHT_SPOT, orange, {}, {}, {0, 0, 1}, 2, 1, 1, 0, 0, theta, pi}, 0x802B1500}};
    // The world turns against the view: only the lights notice it.
    Device->SetTransform(D3DTS_VIEW, {{{0, 0, 1, 0}, {0, 1, 0, 0}, {-1, 0, 0, 0}, {0, 0, 0, 1}}});
    Device->SetTransform(D3DTS_WORLD, {{{0, 0, -1, 0}, {0, 1, 0, 0}, {1, 0, 0, 0}, {0, 0, 0, 1}}});
    Device->SetRenderState(D3DRS_LIGHTING, true);
    // Number 3 is the only light enabled, so the numbers need not start at 0.
    Device->LightEnable(3, true);
    // The diffuse alpha of 0.5 gives the 0x80 in the results, until the vertices supply it. The
    // emissive blue is the 0x80 that the loop adds to each expected colour.
    Device->SetMaterial({{1, 1, 1, 0.5f}, {1, 0.5f, 0, 1}, {}, {0, 0, 0.5f, 0}, 0});
    Device->SetRenderState(D3DRS_DIFFUSEMATERIALSOURCE, D3DMCS_MATERIAL);
    for (auto [light, expected] : cases)
    {
        // Light directions are in world space. The view turns (d, 0, 0) into (0, 0, d), so the
        // cases can be written as the camera sees them.
        light.Direction = {light.Direction.z, 0, 0};
        Device->SetLight(3, light);
        Device->SetRenderState(D3DRS_AMBIENT, 0);
        Paint();
        EXPECT_TRUE(Near(GetPixel(), expected | 0x80)) << "light of type " << light.Type;
    }
    Device->LightEnable(3, false);
    // Times the ambient material this gives 0x40, 0x80 * 0.5 = 0x40 and 0; the emissive part adds
    // the blue.
    Device->SetRenderState(D3DRS_AMBIENT, 0xFF408040);
    Paint();
    EXPECT_TRUE(Near(GetPixel(), 0x80404080)) << "ambient and emissive";

    Device->SetRenderState(D3DRS_AMBIENTMATERIALSOURCE, D3DMCS_COLOR1);
    Device->SetRenderState(D3DRS_DIFFUSEMATERIALSOURCE, D3DMCS_COLOR1);
    // The vertex's white replaces both materials: the ambient light comes through whole, blue is
    // 0x40 + 0x80 = 0xC0, and the alpha is 0x20.
    Paint(0x20FFFFFF);
    EXPECT_TRUE(Near(GetPixel(), 0x204080C0)) << "colours from the vertex";
}
}
