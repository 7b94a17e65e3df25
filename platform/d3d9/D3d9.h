#pragma once

#include "platform/d3d9/D3d9Types.h"
#include "platform/Ref.h"
#include "platform/Window.h"

#include <span>
#include <vector>

// The part of Direct3D 9 that the engine speaks, drawn with OpenGL 4.5. Everything is called on one thread, the one
// that created the device. Creation gives null when it fails; all other operations answer D3D_OK or what went wrong.

struct D3DPRESENT_PARAMETERS
{
    uint32_t BackBufferWidth, BackBufferHeight;
    D3DFORMAT BackBufferFormat;
    uint32_t MultiSampleType; // 0 none, 2 to 16 samples
    uint32_t MultiSampleQuality;
    bool Windowed;
    bool EnableAutoDepthStencil;
    D3DFORMAT AutoDepthStencilFormat;
};

class IDirect3DSurface9 : public Counted
{
public:
    virtual D3DSURFACE_DESC GetDesc() const = 0;
};

class IDirect3DTexture9 : public Counted
{
public:
    virtual uint32_t GetLevelCount() const = 0; // 1 when the device makes the lower levels
    virtual D3DSURFACE_DESC GetLevelDesc(uint32_t level) const = 0;
    virtual Ref<IDirect3DSurface9> GetSurfaceLevel(uint32_t level) = 0;
    // Gives the first texel of the rectangle; null is the whole level. The rows of a level are packed, so the next row
    // of the rectangle begins one width of the level later. Rows of DXT textures are rows of blocks.
    virtual void* LockRect(uint32_t level, const D3DRECT* rectangle) = 0;
    virtual HRESULT UnlockRect(uint32_t level) = 0;
    virtual void GenerateMipSubLevels() = 0;
};

class IDirect3DVertexBuffer9 : public Counted
{
public:
    virtual uint32_t GetSize() const = 0;
    // Size 0 is the whole buffer. Null when the range lies outside.
    virtual void* Lock(uint32_t offset, uint32_t size, D3DLOCK flags) = 0;
    virtual HRESULT Unlock() = 0;
};

class IDirect3DIndexBuffer9 : public Counted
{
public:
    virtual uint32_t GetSize() const = 0;
    virtual void* Lock(uint32_t offset, uint32_t size, D3DLOCK flags) = 0;
    virtual HRESULT Unlock() = 0;
};

class IDirect3DVertexDeclaration9 : public Counted
{
};

class IDirect3DVertexShader9 : public Counted
{
};

class IDirect3DPixelShader9 : public Counted
{
};

class IDirect3DSwapChain9 : public Counted
{
public:
    virtual Ref<IDirect3DSurface9> GetBackBuffer(uint32_t index) = 0;
    // Null rectangles are the whole back buffer and the whole window.
    virtual HRESULT Present(const D3DRECT* source, const D3DRECT* destination) = 0;
};

class IDirect3DDevice9 : public Counted
{
public:
    virtual HRESULT TestCooperativeLevel() = 0;
    virtual HRESULT Reset(const D3DPRESENT_PARAMETERS& parameters) = 0;
    virtual Ref<IDirect3DSwapChain9> GetSwapChain(uint32_t index) = 0;
    virtual Ref<IDirect3DSurface9> GetDepthStencilSurface() = 0;

    virtual Ref<IDirect3DVertexBuffer9> CreateVertexBuffer(uint32_t size, D3DUSAGE usage, D3DPOOL pool) = 0;
    virtual Ref<IDirect3DIndexBuffer9> CreateIndexBuffer(uint32_t size, D3DUSAGE usage, D3DFORMAT format,
                                                         D3DPOOL pool) = 0;
    virtual Ref<IDirect3DSurface9> CreateDepthStencilSurface(uint32_t width, uint32_t height, D3DFORMAT format,
                                                             uint32_t multiSampleType, uint32_t multiSampleQuality) = 0;
    virtual Ref<IDirect3DVertexDeclaration9> CreateVertexDeclaration(const D3DVERTEXELEMENT9* elements) = 0;
    virtual Ref<IDirect3DVertexShader9> CreateVertexShader(std::span<const std::byte> code) = 0;
    virtual Ref<IDirect3DPixelShader9> CreatePixelShader(std::span<const std::byte> code) = 0;

    // A new render target also becomes the whole viewport. A null target or surface unbinds.
    virtual HRESULT SetRenderTarget(uint32_t index, IDirect3DSurface9* surface) = 0;
    virtual HRESULT SetDepthStencilSurface(IDirect3DSurface9* surface) = 0;
    virtual HRESULT SetViewport(const D3DVIEWPORT9& viewport) = 0;

    virtual HRESULT SetRenderState(D3DRENDERSTATETYPE state, uint32_t value) = 0;
    virtual HRESULT SetSamplerState(uint32_t stage, D3DSAMPLERSTATETYPE state, uint32_t value) = 0;
    virtual HRESULT SetTextureStageState(uint32_t stage, D3DTEXTURESTAGESTATETYPE state, uint32_t value) = 0;
    virtual HRESULT SetTransform(D3DTRANSFORMSTATETYPE state, const D3DMATRIX& matrix) = 0;
    virtual HRESULT SetMaterial(const D3DMATERIAL9& material) = 0;
    virtual HRESULT SetLight(uint32_t index, const D3DLIGHT9& light) = 0;
    virtual HRESULT LightEnable(uint32_t index, bool enable) = 0;

    virtual HRESULT SetTexture(uint32_t stage, IDirect3DTexture9* texture) = 0;
    virtual HRESULT SetStreamSource(uint32_t stream, IDirect3DVertexBuffer9* buffer, uint32_t offset,
                                    uint32_t stride) = 0;
    virtual HRESULT SetIndices(IDirect3DIndexBuffer9* buffer) = 0;
    virtual HRESULT SetVertexDeclaration(IDirect3DVertexDeclaration9* declaration) = 0;
    // Null: the fixed functions.
    virtual HRESULT SetVertexShader(IDirect3DVertexShader9* shader) = 0;
    virtual HRESULT SetPixelShader(IDirect3DPixelShader9* shader) = 0;

    virtual HRESULT BeginScene() = 0;
    virtual HRESULT EndScene() = 0;
    // A null rectangle is the whole viewport.
    virtual HRESULT Clear(const D3DRECT* rectangle, uint32_t flags, D3DCOLOR colour, float z, uint32_t stencil) = 0;
    virtual HRESULT DrawPrimitive(D3DPRIMITIVETYPE type, uint32_t startVertex, uint32_t primitiveCount) = 0;
    virtual HRESULT DrawIndexedPrimitive(D3DPRIMITIVETYPE type, int32_t baseVertex, uint32_t minimumIndex,
                                         uint32_t vertexCount, uint32_t startIndex, uint32_t primitiveCount) = 0;
};

class IDirect3D9 : public Counted
{
public:
    virtual uint32_t GetAdapterCount() const = 0;
    virtual HRESULT GetDeviceCaps(uint32_t adapter, D3DCAPS9& caps) const = 0;
    virtual HRESULT CheckDeviceMultiSampleType(uint32_t adapter, D3DFORMAT format, bool windowed,
                                               uint32_t multiSampleType) const = 0;
    virtual HRESULT CheckDeviceFormat(uint32_t adapter, D3DFORMAT backBuffer, D3DUSAGE usage,
                                      D3DFORMAT format) const = 0;
    // Whether the processor draws, for want of a graphics card. Makes the window's context current, too.
    virtual bool DrawsInSoftware(Window& window) const = 0;
    // The OpenGL context of the window is made current on the calling thread. It stays there when the device has gone,
    // since textures and buffers need it to their end: whoever ends the thread releases it.
    virtual Ref<IDirect3DDevice9> CreateDevice(uint32_t adapter, Window& window, D3DCREATE vertexProcessing,
                                               const D3DPRESENT_PARAMETERS& parameters) = 0;
};

constexpr uint32_t D3D_SDK_VERSION = 32;
Ref<IDirect3D9> Direct3DCreate9(uint32_t version);

// For tests: the device answers as one that was lost, until a Reset succeeds.
namespace PlayedLoss
{
enum class Device
{
    Works,
    Lost,       // and stays so
    CanBeReset, // and every Reset succeeds
    RefusesReset
};
void Set(Device answer);
Device Get();
}
