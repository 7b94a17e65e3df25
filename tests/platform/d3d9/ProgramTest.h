/*
 * Gives tests a rectangle whose normal, colour and ground they choose, with helpers for textures,
 * stages and shaders. A test sets states on the device, calls Paint, which uploads four corners
 * and draws them as a strip, and reads the outcome with GetPixel. Shader sources pass through a
 * file in the game folder to the compiler, and from there as code to the device.
 */
#pragma once

#include "tests/GameFolder.h"
#include "tests/platform/d3d9/DrawingTest.h"

#include <cstddef>
#include <epoxy/gl.h>

// Draws one rectangle in space, from -1 to 1 at half the depth, over the whole picture.
class ProgramTest : public DrawingTest
{
protected:
    struct Vertex
    {
        D3DVECTOR Position;
        D3DVECTOR Normal;
        D3DCOLOR Diffuse;
        float U, V;
    };

    void SetUp() override { Open(); }

    // All corners have the normal and the colour.
    void Paint(D3DCOLOR diffuse = White, const D3DVECTOR& normal = {0, 0, -1}, D3DCOLOR ground = Black)
    {
        static constexpr D3DVERTEXELEMENT9 Elements[] = {
            {0, offsetof(Vertex, Position), D3DDECLTYPE_FLOAT3, D3DDECLUSAGE_POSITION, 0},
            {0, offsetof(Vertex, Normal), D3DDECLTYPE_FLOAT3, D3DDECLUSAGE_NORMAL, 0},
            {0, offsetof(Vertex, Diffuse), D3DDECLTYPE_D3DCOLOR, D3DDECLUSAGE_COLOR, 0},
            {0, offsetof(Vertex, U), D3DDECLTYPE_FLOAT2, D3DDECLUSAGE_TEXCOORD, 0},
            {0xFF, 0, D3DDECLTYPE_UNUSED, D3DDECLUSAGE_POSITION, 0}};
        const Vertex corners[] = {{{-1, 1, 0.5f}, normal, diffuse, 0, 0},
                                  {{1, 1, 0.5f}, normal, diffuse, 1, 0},
                                  {{-1, -1, 0.5f}, normal, diffuse, 0, 1},
                                  {{1, -1, 0.5f}, normal, diffuse, 1, 1}};
        Ref<IDirect3DVertexBuffer9> buffer =
            Device->CreateVertexBuffer(sizeof(corners), D3DUSAGE_WRITEONLY, D3DPOOL_DEFAULT);
        std::memcpy(buffer->Lock(0, 0, D3DLOCK_NONE), corners, sizeof(corners));
        buffer->Unlock();
        // Depth is left alone, so that a test can hold one rectangle against the depth of an
        // earlier one.
        Device->Clear(nullptr, D3DCLEAR_TARGET, ground, 1, 0);
        Device->SetVertexDeclaration(Device->CreateVertexDeclaration(Elements).Get());
        // Stays set after Paint, though the local reference to the buffer ends:
        // VerticesWithoutColourAreWhite draws from it again.
        Device->SetStreamSource(0, buffer.Get(), 0, sizeof(Vertex));
        ASSERT_EQ(Device->DrawPrimitive(D3DPT_TRIANGLESTRIP, 0, 2), D3D_OK);
    }

    static D3DCOLOR GetPixel(int x = Width / 2, int y = Height / 2)
    {
        D3DCOLOR colour = 0;
        // BGRA bytes read as one little-endian number are 0xAARRGGBB, the order of a D3DCOLOR.
        glReadPixels(x, y, 1, 1, GL_BGRA, GL_UNSIGNED_BYTE, &colour);
        return colour;
    }

    Ref<IDirect3DTexture9> MakeTexture(uint32_t width, const std::vector<D3DCOLOR>& texels)
    {
        // The height follows from the count: 16 texels at a width of 4 make 4 rows. The width must
        // not be 0 and has to divide the count.
        return DrawingTest::MakeTexture(width, uint32_t(texels.size()) / width, D3DFMT_A8R8G8B8,
                                        std::as_bytes(std::span(texels)));
    }

    // Without an alpha operation the stage passes on the alpha it was given.
    void SetStage(uint32_t stage, D3DTEXTUREOP colour, D3DTEXTUREARG colour1, D3DTEXTUREARG colour2,
                  D3DTEXTUREOP alpha = D3DTOP_DISABLE, D3DTEXTUREARG alpha1 = D3DTA_TEXTURE,
                  D3DTEXTUREARG alpha2 = D3DTA_CURRENT)
    {
        Device->SetTextureStageState(stage, D3DTSS_COLOROP, colour);
        Device->SetTextureStageState(stage, D3DTSS_COLORARG1, colour1);
        Device->SetTextureStageState(stage, D3DTSS_COLORARG2, colour2);
        Device->SetTextureStageState(stage, D3DTSS_ALPHAOP, alpha);
        Device->SetTextureStageState(stage, D3DTSS_ALPHAARG1, alpha1);
        Device->SetTextureStageState(stage, D3DTSS_ALPHAARG2, alpha2);
    }

    void SetFloatState(D3DRENDERSTATETYPE state, float value)
    {
        // A float travels by its bits: 0.25 goes as 0x3E800000, where a conversion would give 0.
        Device->SetRenderState(state, std::bit_cast<uint32_t>(value));
    }

    // Null when the source does not compile.
    Ref<IDirect3DVertexShader9> MakeVertexShader(std::string_view source, const char* entry = "main")
    {
        return Device->CreateVertexShader(Compile(source, entry, "vs_1_1"));
    }
    Ref<IDirect3DPixelShader9> MakePixelShader(std::string_view source, const char* entry = "main")
    {
        return Device->CreatePixelShader(Compile(source, entry, "ps_2_0"));
    }

    GameFolder Folder;

private:
    std::vector<std::byte> Compile(std::string_view source, const char* entry, const char* profile)
    {
        // Each source overwrites the last under the same name, so the compiler must not keep
        // results by name alone.
        Folder.Write("shader.fx", source);
        D3DXCompiled compiled = D3DXCompileShaderFromFileA("shader.fx", entry, profile);
        // Marks the test as failed but goes on, so callers still have to expect null.
        EXPECT_EQ(compiled.Errors, "");
        return compiled.Code;
    }
};
