/*
 * Joins the state that a caller sets to the OpenGL objects that draw it. State is what the next
 * draw should look like, and the Changes words tell which parts of it OpenGL has not yet received.
 * A device is usable only after MakeTargets has succeeded, which is why it is created through Make
 * and not by its constructor. Afterwards the setters may come in any order, except that a new
 * render target replaces the viewport.
 */
#pragma once

#include "platform/d3d9/DeviceState.h"
#include "platform/d3d9/ProgramCache.h"
#include "platform/d3d9/SwapChain.h"
#include "platform/d3d9/UniformRing.h"

// Setters only note what they are given. A draw sends OpenGL what has changed since the last one.
class Device final : public IDirect3DDevice9
{
public:
    // The window's context is current. Null when the back buffer cannot be made.
    static Ref<Device> Make(Window& window, const D3DPRESENT_PARAMETERS& parameters);
    // The window's context must be current here, as in the constructor.
    ~Device();

    HRESULT TestCooperativeLevel() override;
    // On success all bindings and states are back at their defaults, so the caller has to set them
    // again. On failure they stay as they were.
    HRESULT Reset(const D3DPRESENT_PARAMETERS& parameters) override;
    Ref<IDirect3DSwapChain9> GetSwapChain(uint32_t index) override;
    Ref<IDirect3DSurface9> GetDepthStencilSurface() override;

    Ref<IDirect3DVertexBuffer9> CreateVertexBuffer(uint32_t size, D3DUSAGE usage, D3DPOOL pool) override;
    Ref<IDirect3DIndexBuffer9> CreateIndexBuffer(uint32_t size, D3DUSAGE usage, D3DFORMAT format,
                                                 D3DPOOL pool) override;
    Ref<IDirect3DSurface9> CreateDepthStencilSurface(uint32_t width, uint32_t height, D3DFORMAT format,
                                                     uint32_t multiSampleType, uint32_t multiSampleQuality) override;
    Ref<IDirect3DVertexDeclaration9> CreateVertexDeclaration(const D3DVERTEXELEMENT9* elements) override;
    Ref<IDirect3DVertexShader9> CreateVertexShader(std::span<const std::byte> code) override;
    Ref<IDirect3DPixelShader9> CreatePixelShader(std::span<const std::byte> code) override;

    HRESULT SetRenderTarget(uint32_t index, IDirect3DSurface9* surface) override;
    HRESULT SetDepthStencilSurface(IDirect3DSurface9* surface) override;
    HRESULT SetViewport(const D3DVIEWPORT9& viewport) override;

    HRESULT SetRenderState(D3DRENDERSTATETYPE state, uint32_t value) override;
    HRESULT SetSamplerState(uint32_t stage, D3DSAMPLERSTATETYPE state, uint32_t value) override;
    HRESULT SetTextureStageState(uint32_t stage, D3DTEXTURESTAGESTATETYPE state, uint32_t value) override;
    HRESULT SetTransform(D3DTRANSFORMSTATETYPE state, const D3DMATRIX& matrix) override;
    HRESULT SetMaterial(const D3DMATERIAL9& material) override;
    HRESULT SetLight(uint32_t index, const D3DLIGHT9& light) override;
    HRESULT LightEnable(uint32_t index, bool enable) override;

    HRESULT SetTexture(uint32_t stage, IDirect3DTexture9* texture) override;
    HRESULT SetStreamSource(uint32_t stream, IDirect3DVertexBuffer9* buffer, uint32_t offset, uint32_t stride) override;
    HRESULT SetIndices(IDirect3DIndexBuffer9* buffer) override;
    HRESULT SetVertexDeclaration(IDirect3DVertexDeclaration9* declaration) override;
    HRESULT SetVertexShader(IDirect3DVertexShader9* shader) override;
    HRESULT SetPixelShader(IDirect3DPixelShader9* shader) override;

    HRESULT BeginScene() override;
    HRESULT EndScene() override;
    HRESULT Clear(const D3DRECT* rectangle, uint32_t flags, D3DCOLOR colour, float z, uint32_t stencil) override;
    HRESULT DrawPrimitive(D3DPRIMITIVETYPE type, uint32_t startVertex, uint32_t primitiveCount) override;
    HRESULT DrawIndexedPrimitive(D3DPRIMITIVETYPE type, int32_t baseVertex, uint32_t minimumIndex, uint32_t vertexCount,
                                 uint32_t startIndex, uint32_t primitiveCount) override;

private:
    // Leaves the device without a back buffer; Make calls MakeTargets next.
    explicit Device(Window& window);
    bool MakeTargets(const D3DPRESENT_PARAMETERS& parameters);

    // False when there is nothing to draw with, or into.
    bool Prepare();
    void SendChanges();

    // One for each of Change::Bits
    void SendTarget();
    void SendViewport();
    void SendCulling();
    void SendFilling();
    void SendBlending();
    void SendDepthTest();
    void SendStencilTest();
    void SendMultisampling();
    void SendSamplers();
    void SendTextures();
    void SendVertices();
    void SendProgram();
    void SendDrawBlock();
    void SendTextureBlock();
    void SendLightBlock();
    void SendVertexConstants();
    void SendPixelConstants();
    void SendConstants(GLuint binding, const GameShader* shader);

    // Only a reference, so the window must outlive the device. Each Reset needs it again for the
    // new swap chain.
    Window& Owner;
    // Replaced by every successful Reset. A caller who kept the chain from GetSwapChain then still
    // holds the old one.
    Ref<SwapChain> Chain;
    // Holds counted references to whatever is set, so those objects live at least until they are
    // replaced or the state is cleared.
    DeviceState State;
    // Serves to refuse unpaired calls of BeginScene and EndScene.
    bool InScene = false;

    // Bits from Change. It starts at 0, but MakeTargets raises all of them before a caller gets
    // the device.
    uint32_t Changes = 0;         // what the next draw sends
    // Goes with Change::Textures: SetTexture raises both, stage 2 giving the bit 4 here.
    uint32_t ChangedTextures = 0; // a bit for each stage
    // The same for Change::Samplers, but SetSamplerState raises it even for an equal value.
    uint32_t ChangedSamplers = 0;
    GLuint Program = 0;
    uint32_t VertexLimit = 0; // how many vertices lie in the streams

    // Made once and kept through every Reset, unlike the surfaces.
    GLuint Framebuffer = 0;
    GLuint White = 0; // stands where no texture is set
    // This and the two caches outlast a Reset, too. They are destroyed after the destructor's body
    // but before State and Chain, since members go in reverse order.
    UniformRing Uniforms;
    SamplerCache Samplers;
    ProgramCache Programs;
};
