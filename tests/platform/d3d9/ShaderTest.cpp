/*
 * Follows shaders from source to pixel: the table of constants and samplers, the meeting of vertex
 * and pixel stage, the messages for sources that fail, code that is cut short, and float render
 * targets. The usual path is to compile, bind the shader, write constants through its table, paint
 * and compare the pixel. Indices into a table come from FindConstant, and a write to the table
 * reaches a shader that is already bound.
 */
#include "tests/platform/d3d9/ProgramTest.h"

#include <functional>

namespace
{
class ShaderTest : public ProgramTest
{
protected:
    // A name that is not there gives the count, one past the last index, which SetMatrixArray
    // refuses in ConstantTable.
    static uint32_t FindConstant(const ID3DXConstantTable& table, std::string_view name)
    {
        uint32_t i = 0;
        while (i < table.GetConstantCount() && table.GetConstantDesc(i).Name != name)
        {
            ++i;
        }
        return i;
    }
};

TEST_F(ShaderTest, ConstantsOfEveryKind)
{
    constexpr float numbers[] = {0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 0.6f, 0.7f, 0.8f, 0.9f, 1.0f, 0, 0.1f};
    constexpr int32_t integers[] = {51, 102, 153};
    constexpr int32_t flags[] = {0, 1};
    constexpr D3DMATRIX matrices[] = {{}, {{{0.1f, 0.2f, 0.3f, 0.4f}, {0.5f, 0.6f, 0.7f, 0.8f}}}};
    using Setter = std::function<HRESULT(ID3DXConstantTable&, uint32_t)>;
    // The count is captured by value because the setter outlives this call; numbers lives as long
    // as the test.
    auto floats = [&](uint32_t count)
    { return [&numbers, count](auto& table, uint32_t i) { return table.SetFloatArray(i, numbers, count); }; };
    const Setter setMatrices = [&](auto& table, uint32_t i) { return table.SetMatrixArray(i, matrices, 2); };
    // The numbers come packed, whatever the declaration: with float3 c[3], c[1] starts at the
    // fourth one, 0.4, 0.5, 0.6, and c[2].x is 0.7, which gives 0xB3668099 with the last part in
    // alpha. Matrices are passed by rows, declared row_major or not, so mul with (0, 1, 0, 0)
    // yields 0.5, 0.6, 0.7, 0.8 both times.
    struct Case
    {
        const char *Declaration, *Result;
        Setter Set;
        D3DCOLOR Expected;
    };
    // The second row of the second matrix is looked at.
    const Case cases[] = {{"float c;", "float4(c, 0, 0, 1)", floats(1), 0xFF1A0000},
                          {"float4 c;", "c", floats(4), 0x661A334D},
                          {"float3 c[3];", "float4(c[1], c[2].x)", floats(9), 0xB3668099},
                          {"float c[5];", "float4(c[1], c[2], c[3], c[4])", floats(5), 0x80334D66},
                          {"int c[3];", "float4(c[0], c[1], c[2], 255) / 255",
                           [&](auto& table, uint32_t i) { return table.SetIntArray(i, integers, 3); }, 0xFF336699},
                          {"bool c[2];", "float4(c[0] ? 1 : 0, c[1] ? 1 : 0, 0, 1)",
                           [&](auto& table, uint32_t i) { return table.SetBoolArray(i, flags, 2); }, 0xFF00FF00},
                          {"float4x4 c[2];", "mul(float4(0, 1, 0, 0), c[1])", setMatrices, 0xCC8099B3},
                          {"row_major float4x4 c[2];", "mul(float4(0, 1, 0, 0), c[1])", setMatrices, 0xCC8099B3},
                          {"float4x3 c[2];", "float4(mul(float4(0, 1, 0, 0), c[1]), 1)", setMatrices, 0xFF8099B3}};
    for (const Case& one : cases)
    {
        SCOPED_TRACE(one.Declaration);
        // Nobody sets before and after, and both are added to the result, so a write that strays
        // from c into a neighbour changes the pixel.
        std::string source = "float before; " + std::string(one.Declaration) +
                             " float after; float4 main() : COLOR { return before + after + " + one.Result + "; }";
        Ref<IDirect3DPixelShader9> shader = MakePixelShader(source);
        ASSERT_TRUE(shader);
        Ref<ID3DXConstantTable> table = D3DXGetShaderConstantTable(*shader);
        Device->SetPixelShader(shader.Get());
        // Draws once before the constant is set, so that the setter has to reach a shader already
        // in use.
        Paint();
        EXPECT_EQ(one.Set(*table, FindConstant(*table, "c")), D3D_OK);
        Paint();
        EXPECT_TRUE(Near(GetPixel(), one.Expected));
    }
}

TEST_F(ShaderTest, ConstantTable)
{
    Ref<IDirect3DVertexShader9> shader = MakeVertexShader(R"(
float4x4 gMatrix;
float4 gElsewhere;
float4 mData[256];
float4 main(float4 p : POSITION, float4 indices : COLOR, out float4 colour : COLOR0) : POSITION
{
    colour = float4(mData[12].x, mData[13].y, mData[D3DCOLORtoUBYTE4(indices).x].z, 1);
    return mul(p, gMatrix);
}
float4 other() : COLOR { return gElsewhere; })");
    ASSERT_TRUE(shader);
    Ref<ID3DXConstantTable> table = D3DXGetShaderConstantTable(*shader);
    ASSERT_EQ(table->GetConstantCount(), 2u) << "only what the function uses";
    const uint32_t data = FindConstant(*table, "mData");
    const D3DXCONSTANT_DESC& description = table->GetConstantDesc(data);
    EXPECT_EQ(description.Class, D3DXPC_VECTOR);
    EXPECT_EQ(description.Type, D3DXPT_FLOAT);
    // The product holds whether a float4 counts as one row or as one column.
    EXPECT_EQ(description.Rows * description.Columns, 4u);
    EXPECT_EQ(description.Elements, 256u);

    const D3DMATRIX identity = {{{1}, {0, 1}, {0, 0, 1}, {0, 0, 0, 1}}};
    EXPECT_EQ(table->SetMatrixArray(FindConstant(*table, "gMatrix"), &identity, 1), D3D_OK);
    EXPECT_EQ(table->SetFloatArray(data, std::vector<float>(1024, 1.0f).data(), 1024), D3D_OK);
    // The zeros cover elements 0 to 12, so mData[12] is 0 while mData[13] and up stay 1. The
    // colour 0x0000000E has 14 in its blue byte, which D3DCOLORtoUBYTE4 moves to x, so blue reads
    // mData[14].z. Red 0, green 1 and blue 1 give 0xFF00FFFF.
    EXPECT_EQ(table->SetFloatArray(data, std::vector<float>(13 * 4, 0.0f).data(), 13 * 4), D3D_OK);
    Device->SetVertexShader(shader.Get());
    Paint(0x0000000E); // the lowest byte comes first
    EXPECT_TRUE(Near(GetPixel(), 0xFF00FFFF)) << "a partial write leaves the rest";

    // These are 257 vectors for 256 elements, all zero: if some were written before the refusal,
    // green and blue would go dark.
    const std::vector<float> tooMany(1028);
    EXPECT_EQ(table->SetFloatArray(data, tooMany.data(), 1028), D3DERR_INVALIDCALL);
    EXPECT_EQ(table->SetIntArray(data, nullptr, 4), D3DERR_INVALIDCALL);
    EXPECT_EQ(table->SetMatrixArray(data, &identity, 1), D3DERR_INVALIDCALL);
    // Index 2 is one past the last.
    EXPECT_EQ(table->SetMatrixArray(2, &identity, 1), D3DERR_INVALIDCALL);
    Paint(0x0000000E); // the lowest byte comes first
    EXPECT_TRUE(Near(GetPixel(), 0xFF00FFFF)) << "a refused write changes nothing";
}

TEST_F(ShaderTest, SamplersOnTheirRegisters)
{
    // The sampler later claims register 4 though it is declared first; first and second get 0 and
    // 1. unused has no entry, so the table holds three samplers and gScale.
    Ref<IDirect3DPixelShader9> shader = MakePixelShader(R"(
sampler2D later : register(s4);
sampler2D first;
sampler2D second;
sampler2D unused;
float4 gScale;
float4 main(float2 uv : TEXCOORD0) : COLOR
{
    return float4(tex2D(first, uv).r, tex2D(second, uv).g, tex2D(later, uv).b, 1) * gScale;
})");
    ASSERT_TRUE(shader);
    Ref<ID3DXConstantTable> table = D3DXGetShaderConstantTable(*shader);
    const std::pair<const char*, uint32_t> registers[] = {{"first", 0}, {"second", 1}, {"later", 4}};
    for (auto [name, index] : registers)
    {
        const D3DXCONSTANT_DESC& sampler = table->GetConstantDesc(FindConstant(*table, name));
        EXPECT_EQ(sampler.Class, D3DXPC_OBJECT);
        EXPECT_EQ(sampler.Type, D3DXPT_SAMPLER);
        EXPECT_EQ(sampler.RegisterIndex, index) << name;
    }
    EXPECT_EQ(table->GetConstantCount(), 4u);
    const float scale[] = {1, 1, 1, 1};
    table->SetFloatArray(FindConstant(*table, "gScale"), scale, 4);

    Ref<IDirect3DTexture9> textures[5];
    for (uint32_t i = 0; i < 5; ++i)
    {
        // The product wraps around in its alpha, which the OR sets to 0xFF again. Texture i is the
        // grey 0x10 * (i + 1), so red from 0, green from 1 and blue from 4 make 0x102050.
        textures[i] = MakeTexture(1, {0xFF101010 * (i + 1) | 0xFF000000});
        Device->SetTexture(i, textures[i].Get());
    }
    Device->SetPixelShader(shader.Get());
    Paint();
    EXPECT_TRUE(Near(GetPixel(), 0xFF102050));
}

// Two stages meet by semantic alone, whatever else they have and whichever of them is the fixed function.
TEST_F(ShaderTest, AnyTwoStagesMeet)
{
    // Takes BLENDINDICES, which Paint does not supply, and writes outputs that some of the pixel
    // stages do not read. The array uv fills TEXCOORD0 and TEXCOORD1.
    constexpr const char* vertexShader = R"(
struct Result { float4 place : POSITION; float2 uv[2] : TEXCOORD0; float4 colour : COLOR; float size : PSIZE; };
Result main(float4 place : POSITION, float4 colour : COLOR, int4 bytes : BLENDINDICES, float2 uv : TEXCOORD0)
{
    Result result;
    result.place = place;
    result.uv[0] = uv;
    result.uv[1] = float2(0.2, 0.4);
    result.colour = colour * 2;
    result.size = 1;
    return result;
})";
    struct Case
    {
        bool HasVertexShader;
        const char* PixelShader;
        D3DCOLOR Expected; // with the colour 0x80406040 on the vertices and a texture of 0xFF80FF00
    };
    // Without a pixel shader the texture multiplies the vertex colour: 0x80 * 0x40 / 0xFF is 0x20,
    // and the alpha is the texture's. The vertex shader doubles the colour to 0x80C080, and its
    // alpha stops at 0xFF. With a float3, xyzz puts blue into alpha. TEXCOORD1 brings 0.2 and 0.4,
    // or 0x33 and 0x66. TEXCOORD3, which no stage writes, has to read as zero.
    const Case cases[] = {
        {false, nullptr, 0xFF206000},
        {true, nullptr, 0xFF40C000},
        {false, "float4 main(float4 colour : COLOR0) : COLOR { return colour; }", 0x80406040},
        {true, "float4 main(float4 colour : COLOR0) : COLOR { return colour; }", 0xFF80C080},
        {true, "float4 main(float3 colour : COLOR) : COLOR { return colour.xyzz; }", 0x8080C080},
        {true, "float4 main(float2 uv : TEXCOORD1, float4 c : COLOR) : COLOR { return float4(uv, 0, 1); }", 0xFF336600},
        {true, "float4 main(float4 nobody : TEXCOORD3) : COLOR { return nobody + float4(0, 0, 1, 1); }", 0xFF0000FF},
        {true, "sampler2D s; float4 main(float4 uv : TEXCOORD0) : COLOR { return tex2D(s, uv.xy); }", 0xFF80FF00}};
    Ref<IDirect3DTexture9> texture = MakeTexture(1, {0xFF80FF00});
    Device->SetTexture(0, texture.Get());
    SetStage(0, D3DTOP_MODULATE, D3DTA_TEXTURE, D3DTA_CURRENT, D3DTOP_SELECTARG1, D3DTA_TEXTURE);
    Ref<IDirect3DVertexShader9> vertices = MakeVertexShader(vertexShader);
    for (const Case& one : cases)
    {
        Device->SetVertexShader(one.HasVertexShader ? vertices.Get() : nullptr);
        Device->SetPixelShader(one.PixelShader ? MakePixelShader(one.PixelShader).Get() : nullptr);
        Paint(0x80406040);
        EXPECT_TRUE(Near(GetPixel(), one.Expected)) << "case " << &one - cases;
    }
}

TEST_F(ShaderTest, BrokenSourcesGiveTheirMessage)
{
    struct Case
    {
        const char *Source, *Entry, *Message;
    };
    const Case cases[] = {
        {"float4 main() : COLOR\n{\n    return nothing;\n}\n", "main", "Shader/Broken.fx:3: 'nothing'"},
        {"float4 main() : COLOR { return 1; }", "PShade", "Shader/Broken.fx: function 'PShade'"},
        {"float4 main(float3 n : NORMAL) : COLOR { return n.xyzz; }", "main", "NORMAL0"},
        {"sampler2D s : register(s8); float4 main() : COLOR { return tex2D(s, float2(0, 0)); }", "main", "'s'"},
        {"float4 c[5000]; float4 main() : COLOR { return c[1]; }", "main", "Shader/Broken.fx: function 'main'"},
        {"float4 main(float2 t[2][2] : TEXCOORD0) : COLOR { return t[1][0].xyxy; }", "main", "'t'"},
        {"float4 main() : POSITION { return 1; }", "main", "function 'main': a pixel shader writes COLOR"},
        {"/*\n*/ technique T\n{\n    pass { }\n}\nfloat4 main() : COLOR { return x; }", "main", "Broken.fx:6: 'x'"},
        {"samplerCUBE s; float4 main(float4 t : TEXCOORD) : COLOR { return texCUBEproj(s, t); }", "main", "in OpenGL"},
        {"", "main", "Shader/Broken.fx"}};
    for (const Case& one : cases)
    {
        Folder.Write("Shader/Broken.fx", one.Source);
        D3DXCompiled compiled = D3DXCompileShaderFromFileA("Shader/Broken.fx", one.Entry, "ps_2_0");
        EXPECT_TRUE(compiled.Code.empty());
        EXPECT_NE(compiled.Errors.find(one.Message), std::string::npos) << compiled.Errors;
        // Code from a failed compilation is empty, and no shader may come of it.
        EXPECT_FALSE(Device->CreatePixelShader(compiled.Code));
    }
    // A missing file gives neither code nor message, which tells it from an empty one.
    D3DXCompiled missing = D3DXCompileShaderFromFileA("Shader/Missing.fx", "main", "ps_2_0");
    EXPECT_TRUE(missing.Code.empty());
    EXPECT_EQ(missing.Errors, "");
    EXPECT_TRUE(MakePixelShader("float4 main() : COLOR { return 1; }")) << "the next one works";
}

TEST_F(ShaderTest, DamagedCodeIsRefused)
{
    Folder.Write("a.fx", "float4 c; float4 main() : COLOR { return c; }");
    const std::vector<std::byte> code = D3DXCompileShaderFromFileA("a.fx", "main", "ps_2_0").Code;
    ASSERT_TRUE(Device->CreatePixelShader(code));
    EXPECT_FALSE(Device->CreateVertexShader(code)) << "of the other stage";
    // Tries each length from nothing to one byte short, so a cut has to show even when only the
    // last byte is gone.
    for (size_t size = 0; size < code.size(); ++size)
    {
        std::vector<std::byte> cut(code.begin(), code.begin() + ptrdiff_t(size));
        EXPECT_FALSE(Device->CreatePixelShader(cut)) << size;
    }
}

// A shadow map: a larger float target with a depth surface of its own, read on stage 4.
TEST_F(ShaderTest, FloatTargetsKeepWhatPixelShadersWrite)
{
    constexpr uint32_t size = 64;
    Ref<IDirect3DTexture9> map;
    D3DXCreateTexture(*Device, size, size, 1, D3DUSAGE_RENDERTARGET, D3DFMT_R32F, D3DPOOL_DEFAULT, map);
    // Kept for the way back, since the map gets a depth surface of its own size.
    Ref<IDirect3DSurface9> before = Device->GetDepthStencilSurface();
    Device->SetRenderTarget(0, map->GetSurfaceLevel(0).Get());
    Device->SetDepthStencilSurface(Device->CreateDepthStencilSurface(size, size, D3DFMT_D16, 0, 0).Get());
    Device->Clear(nullptr, D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, White, 1, 0);
    Device->SetRenderState(D3DRS_ZENABLE, true);
    // A 32-bit float holds 1000.25 exactly, while a 16-bit one has steps of 0.5 there. Neither
    // this value nor -7 would survive in a target limited to 0 to 1.
    Device->SetPixelShader(MakePixelShader("float4 main() : COLOR { return 1000.25; }").Get());
    DrawQuad(0, 0, size, size / 2, White, 0.25f);
    Device->SetPixelShader(MakePixelShader("float4 main() : COLOR { return -7; }").Get());
    // Covers the whole map but lies behind the first rectangle, so the depth test lets it through
    // in the lower half only.
    DrawQuad(0, 0, size, size, White, 0.5f);

    // The map has to stop being the target before it is read: reading a texture while drawing to
    // it has no defined result.
    Device->SetRenderTarget(0, Device->GetSwapChain(0)->GetBackBuffer(0).Get());
    Device->SetDepthStencilSurface(before.Get());
    Device->SetTexture(4, map.Get());
    Device->SetPixelShader(
        MakePixelShader("sampler2D gMap : register(s4);"
                        "float4 main(float2 t : TEXCOORD0) : COLOR"
                        "{ float far = tex2D(gMap, t).r; return float4(far - 1000, far + 7, 0, 1); }")
            .Get());
    // Above, 1000.25 - 1000 leaves 0.25, or 0x40, and green is cut to 0xFF. Below, red falls under
    // 0 and -7 + 7 is 0, so black remains.
    DrawQuad(0, 0, Width, Height, White, 0);
    const Picture& picture = Present();
    EXPECT_TRUE(Near(picture.At(8, 1), 0xFF40FF00)) << "the upper half is nearer";
    EXPECT_TRUE(Near(picture.At(8, 6), 0xFF000000));
}
}
