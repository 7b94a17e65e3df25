/*
 * Draws one small textured quad ten thousand times a frame and varies the device's state in
 * between. The constructor does all the lasting work: it creates the device, then binds the
 * shader, the mesh and the fixed render states, and makes two textures. DrawFrame relies on those
 * bindings staying in place and passes the number of each change to Change, which alters one thing
 * for the draws that follow. Clearing and presenting are left to the caller.
 */
#pragma once

#include "platform/d3d9/D3dx9.h"
#include "tests/GameFolder.h"
#include "tests/GlWindow.h"

#include <array>
#include <cstring>

// A frame of many small draws through the graphics device. Every fourth one comes with a change: of a texture, of a
// shader's constant and of a state in turn.
class SmallDraws
{
public:
    static constexpr int Count = 10000;
    static constexpr int ChangeEvery = 4;

    // A vertex takes 24 bytes: the colour starts at byte 12 and the texture coordinates at 16.
    // SetMesh repeats these offsets, so both must change together.
    struct Vertex
    {
        float X, Y, Z;
        D3DCOLOR Colour;
        float U, V;
    };
    static constexpr Vertex Vertices[] = {{0, 0, 0, 0xFFFFFFFF, 0, 0},
                                          {0.01f, 0, 0, 0xFFFFFFFF, 1, 0},
                                          {0, 0.01f, 0, 0xFFFFFFFF, 0, 1},
                                          {0.01f, 0.01f, 0, 0xFFFFFFFF, 1, 1}};
    static constexpr uint16_t Indices[] = {0, 1, 2, 2, 1, 3};

    explicit SmallDraws(Window& window)
    {
        D3DPRESENT_PARAMETERS parameters = {640, 480, D3DFMT_A8R8G8B8, 0, 0, true, true, D3DFMT_D24S8};
        Device =
            Direct3DCreate9(D3D_SDK_VERSION)->CreateDevice(0, window, D3DCREATE_HARDWARE_VERTEXPROCESSING, parameters);
        SetShader();
        SetMesh();
        Device->SetRenderState(D3DRS_CULLMODE, D3DCULL_NONE);
        // Counts once Change turns blending on: what the target already holds is then kept in full
        // under the new draw.
        Device->SetRenderState(D3DRS_DESTBLEND, D3DBLEND_ONE);
        for (Ref<IDirect3DTexture9>& texture : Textures)
        {
            D3DXCreateTexture(*Device, 4, 4, 1, D3DUSAGE_NONE, D3DFMT_A8R8G8B8, D3DPOOL_MANAGED, texture);
        }
    }

    // False when the device refuses a draw.
    bool DrawFrame()
    {
        bool accepted = true;
        for (int i = 0; i < Count; ++i)
        {
            if (i % ChangeEvery == 0)
            {
                // i runs from 0 to 9999, so the numbers given here run from 0 to 2499.
                Change(i / ChangeEvery);
            }
            // A refusal is remembered but does not end the loop, so the number of draws is the
            // same in any case.
            accepted &= Device->DrawIndexedPrimitive(D3DPT_TRIANGLELIST, 0, 0, 4, 0, 2) == D3D_OK;
        }
        return accepted;
    }

    static std::vector<std::byte> CompileVertexShader()
    {
        // The shader is read back by its bare file name, so the folder has to live until the
        // compiler is done.
        GameFolder folder;
        folder.Write("Small.fx",
                     "float4 gShift; struct O { float4 p : POSITION; float4 c : COLOR; float2 t : TEXCOORD0; };"
                     "O main(float4 p : POSITION, float4 c : COLOR, float2 t : TEXCOORD0)"
                     "{ O o; o.p = p + gShift * 0.0001; o.c = c; o.t = t; return o; }");
        return D3DXCompileShaderFromFileA("Small.fx", "main", "vs_1_1").Code;
    }

private:
    void Change(int number)
    {
        // The kind of change repeats every three numbers, and odd flips every three. Number 0 sets
        // the first texture and number 3 the second; number 2 turns blending off and number 5
        // turns it on.
        bool odd = number / 3 % 2 != 0;
        switch (number % 3)
        {
        case 0: Device->SetTexture(0, Textures[odd].Get()); break;
        case 1:
        {
            // The shader multiplies this by 0.0001, so number 2497 moves the quad by 0.2497 to the
            // right.
            const float shift[4] = {float(number), 0, 0, 0};
            Constants->SetFloatArray(0, shift, 4);
            break;
        }
        default: Device->SetRenderState(D3DRS_ALPHABLENDENABLE, odd);
        }
    }

    void SetShader()
    {
        Ref<IDirect3DVertexShader9> vertexShader = Device->CreateVertexShader(CompileVertexShader());
        Device->SetVertexShader(vertexShader.Get());
        Constants = D3DXGetShaderConstantTable(*vertexShader);
    }

    void SetMesh()
    {
        constexpr D3DVERTEXELEMENT9 elements[] = {{0, 0, D3DDECLTYPE_FLOAT3, D3DDECLUSAGE_POSITION, 0},
                                                  {0, 12, D3DDECLTYPE_D3DCOLOR, D3DDECLUSAGE_COLOR, 0},
                                                  {0, 16, D3DDECLTYPE_FLOAT2, D3DDECLUSAGE_TEXCOORD, 0},
                                                  {0xFF, 0, D3DDECLTYPE_UNUSED, D3DDECLUSAGE_POSITION, 0}};
        Ref<IDirect3DVertexBuffer9> vertices =
            Device->CreateVertexBuffer(sizeof(Vertices), D3DUSAGE_WRITEONLY, D3DPOOL_MANAGED);
        std::memcpy(vertices->Lock(0, 0, D3DLOCK_NONE), Vertices, sizeof(Vertices));
        vertices->Unlock();
        Ref<IDirect3DIndexBuffer9> indices =
            Device->CreateIndexBuffer(sizeof(Indices), D3DUSAGE_NONE, D3DFMT_INDEX16, D3DPOOL_MANAGED);
        std::memcpy(indices->Lock(0, 0, D3DLOCK_NONE), Indices, sizeof(Indices));
        indices->Unlock();
        Device->SetVertexDeclaration(Device->CreateVertexDeclaration(elements).Get());
        Device->SetStreamSource(0, vertices.Get(), 0, sizeof(Vertex));
        Device->SetIndices(indices.Get());
    }

    // Declared first and so released last, after the constants and textures that were made with
    // it.
    Ref<IDirect3DDevice9> Device;
    Ref<ID3DXConstantTable> Constants;
    std::array<Ref<IDirect3DTexture9>, 2> Textures;
};
