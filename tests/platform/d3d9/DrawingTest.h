/*
 * Gives drawing tests a small device on a picture window, and helpers that turn whole pixel
 * positions into draws. Open has to come first: it makes the window, then the device, and sets the
 * plain states of PrepareDevice, and the other helpers use Device without a check. Draws go
 * through Draw, which binds a new vertex buffer each time, and Present hands back the picture that
 * the window holds.
 */
#pragma once

#include "platform/d3d9/D3dx9.h"
#include "tests/PictureWindow.h"

#include <algorithm>
#include <cstring>
#include <epoxy/gl.h>

// The vertex declaration in PrepareDevice reads the colour at byte 16 and the texture coordinates
// at byte 20, so both must change together.
struct ScreenVertex
{
    float X, Y, Z, W;
    D3DCOLOR Colour;
    float U, V;
};

// A device of 16 × 8 pixels without blending and depth, on a window that tests may choose larger.
class DrawingTest : public testing::Test
{
protected:
    static constexpr int Width = 16, Height = 8;
    static constexpr D3DCOLOR Black = 0xFF000000, White = 0xFFFFFFFF, Red = 0xFFFF0000, Green = 0xFF00FF00,
                              Blue = 0xFF0000FF;

    void TearDown() override { EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR)); }

    void Open(int windowWidth = Width, int windowHeight = Height, uint32_t samples = 0)
    {
        // The old device goes before the window it was created on.
        Device = nullptr;
        Window.reset();
        Window = std::make_unique<PictureWindow>(windowWidth, windowHeight);
        Device = Direct3DCreate9(D3D_SDK_VERSION)
                     ->CreateDevice(0, *Window, D3DCREATE_HARDWARE_VERTEXPROCESSING, ParametersOf(samples));
        ASSERT_TRUE(Device);
        PrepareDevice();
    }

    static D3DPRESENT_PARAMETERS ParametersOf(uint32_t samples)
    {
        return {Width, Height, D3DFMT_A8R8G8B8, samples, 0, true, true, D3DFMT_D24S8};
    }

    // Pixels take the colour of the vertices alone.
    void PrepareDevice()
    {
        constexpr D3DVERTEXELEMENT9 elements[] = {{0, 0, D3DDECLTYPE_FLOAT4, D3DDECLUSAGE_POSITIONT, 0},
                                                  {0, 16, D3DDECLTYPE_D3DCOLOR, D3DDECLUSAGE_COLOR, 0},
                                                  {0, 20, D3DDECLTYPE_FLOAT2, D3DDECLUSAGE_TEXCOORD, 0},
                                                  {0xFF, 0, D3DDECLTYPE_UNUSED, D3DDECLUSAGE_POSITION, 0}};
        Device->SetVertexDeclaration(Device->CreateVertexDeclaration(elements).Get());
        Device->SetRenderState(D3DRS_LIGHTING, false);
        Device->SetRenderState(D3DRS_ZENABLE, false);
        Device->SetRenderState(D3DRS_CULLMODE, D3DCULL_NONE);
        ShowTexture(nullptr);
        Device->Clear(nullptr, D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER | D3DCLEAR_STENCIL, Black, 1, 0);
    }

    void ShowTexture(IDirect3DTexture9* texture)
    {
        // SELECTARG1 passes one argument on unchanged. With a texture the colour of the vertices
        // therefore has no effect, and without one it is the whole result.
        uint32_t argument = texture ? D3DTA_TEXTURE : D3DTA_DIFFUSE;
        Device->SetTexture(0, texture);
        Device->SetTextureStageState(0, D3DTSS_COLOROP, D3DTOP_SELECTARG1);
        Device->SetTextureStageState(0, D3DTSS_COLORARG1, argument);
        Device->SetTextureStageState(0, D3DTSS_ALPHAOP, D3DTOP_SELECTARG1);
        Device->SetTextureStageState(0, D3DTSS_ALPHAARG1, argument);
    }

    HRESULT Draw(D3DPRIMITIVETYPE type, const std::vector<ScreenVertex>& vertices, uint32_t primitives)
    {
        uint32_t size = uint32_t(vertices.size() * sizeof(ScreenVertex));
        Ref<IDirect3DVertexBuffer9> buffer =
            Device->CreateVertexBuffer(size, D3DUSAGE_DYNAMIC | D3DUSAGE_WRITEONLY, D3DPOOL_DEFAULT);
        std::memcpy(buffer->Lock(0, 0, D3DLOCK_DISCARD), vertices.data(), size);
        buffer->Unlock();
        // The buffer stays bound after this method returns, though its own reference ends here.
        // Later draws without a new stream source read from it.
        Device->SetStreamSource(0, buffer.Get(), 0, sizeof(ScreenVertex));
        return Device->DrawPrimitive(type, 0, primitives);
    }

    // Covers the pixels from (x, y) on, with the whole texture.
    void DrawQuad(int x, int y, int width, int height, D3DCOLOR colour, float z = 0.5f)
    {
        // Direct3D 9 has pixel centres at whole numbers. For x = 3 and width 4 the quad runs from
        // 2.5 to 6.5 and covers pixels 3 to 6; a texture 4 texels wide is then read at 0.125, the
        // centre of its first texel.
        float left = float(x) - 0.5f, top = float(y) - 0.5f;
        float right = left + float(width), bottom = top + float(height);
        Draw(D3DPT_TRIANGLESTRIP,
             {{left, top, z, 1, colour, 0, 0},
              {right, top, z, 1, colour, 1, 0},
              {left, bottom, z, 1, colour, 0, 1},
              {right, bottom, z, 1, colour, 1, 1}},
             2);
    }

    const Picture& Present(const D3DRECT* source = nullptr, const D3DRECT* destination = nullptr)
    {
        EXPECT_EQ(Device->GetSwapChain(0)->Present(source, destination), D3D_OK);
        return Window->Shown;
    }

    Ref<IDirect3DTexture9> MakeTexture(uint32_t width, uint32_t height, D3DFORMAT format,
                                       std::span<const std::byte> texels)
    {
        Ref<IDirect3DTexture9> texture;
        D3DXCreateTexture(*Device, width, height, 1, D3DUSAGE_NONE, format, D3DPOOL_MANAGED, texture);
        if (texture)
        {
            // Copies one block, so the rows in texels must have the same spacing as those of the
            // locked texture.
            std::memcpy(texture->LockRect(0, nullptr), texels.data(), texels.size());
            texture->UnlockRect(0);
        }
        return texture;
    }

    // Declared before Device, so that the device is destroyed first.
    std::unique_ptr<PictureWindow> Window;
    Ref<IDirect3DDevice9> Device;
};
