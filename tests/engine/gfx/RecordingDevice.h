/*
 * Wraps the Direct3D 9 interfaces so that tests can compare, as a list of texts, what the renderer
 * asked of the device. RecordingDirect3D creates a real device and hands it out inside a
 * RecordingDevice, which notes a call and then forwards it with its arguments unchanged. Both
 * write to one list owned by the caller, so entries from several devices, and any the test adds
 * itself, stand in the order they happened. Pure queries, shader and declaration creation and
 * Clear are forwarded without a note.
 */
#pragma once

#include "platform/d3d9/D3d9.h"

#include <string>
#include <vector>

// One call with its numbers, as text.
template <typename... Values>
std::string Call(const char* name, Values... values)
{
    // Each value is added after a space, from left to right: Call("SetStreamSource", 0, 28) gives
    // "SetStreamSource 0 28". With no values the name stands alone, and a bool is written as 0 or
    // 1. Tests build their expected entries with this same function, so the format can change in
    // one place.
    std::string text = name;
    ((text += ' ' + std::to_string(values)), ...);
    return text;
}
using Calls = std::vector<std::string>;

// A real device that also writes down what it is told to hold and to draw.
class RecordingDevice : public IDirect3DDevice9
{
public:
    // The list is held by reference and must outlive the device.
    RecordingDevice(Ref<IDirect3DDevice9> real, Calls& made) : Real(real), Made(made) {}

    // Not recorded, so asking after the device's state leaves no trace in the list.
    HRESULT TestCooperativeLevel() override { return Real->TestCooperativeLevel(); }
    HRESULT Reset(const D3DPRESENT_PARAMETERS& parameters) override
    {
        // Noted before the real call, as everywhere in this class, so a reset that fails is in the
        // list as well. The parameters are left out.
        Made.push_back(Call("Reset"));
        return Real->Reset(parameters);
    }
    Ref<IDirect3DSwapChain9> GetSwapChain(uint32_t index) override { return Real->GetSwapChain(index); }
    Ref<IDirect3DSurface9> GetDepthStencilSurface() override { return Real->GetDepthStencilSurface(); }

    Ref<IDirect3DVertexBuffer9> CreateVertexBuffer(uint32_t size, D3DUSAGE usage, D3DPOOL pool) override
    {
        // Size, usage and pool are all noted, so a test can tell a dynamic buffer in the default
        // pool from a managed one.
        Made.push_back(Call("CreateVertexBuffer", size, usage, pool));
        return Real->CreateVertexBuffer(size, usage, pool);
    }
    Ref<IDirect3DIndexBuffer9> CreateIndexBuffer(uint32_t size, D3DUSAGE usage, D3DFORMAT format, D3DPOOL pool) override
    {
        // The index format is passed on but not noted.
        Made.push_back(Call("CreateIndexBuffer", size, usage, pool));
        return Real->CreateIndexBuffer(size, usage, format, pool);
    }
    Ref<IDirect3DSurface9> CreateDepthStencilSurface(uint32_t width, uint32_t height, D3DFORMAT format, uint32_t type,
                                                     uint32_t quality) override
    {
        // Only the size is noted; format and multisampling are not.
        Made.push_back(Call("CreateDepthStencilSurface", width, height));
        return Real->CreateDepthStencilSurface(width, height, format, type, quality);
    }
    Ref<IDirect3DVertexDeclaration9> CreateVertexDeclaration(const D3DVERTEXELEMENT9* elements) override
    {
        return Real->CreateVertexDeclaration(elements);
    }
    Ref<IDirect3DVertexShader9> CreateVertexShader(std::span<const std::byte> code) override
    {
        return Real->CreateVertexShader(code);
    }
    Ref<IDirect3DPixelShader9> CreatePixelShader(std::span<const std::byte> code) override
    {
        return Real->CreatePixelShader(code);
    }

    HRESULT SetRenderTarget(uint32_t index, IDirect3DSurface9* surface) override
    {
        // Pointers are noted as 1 or 0 for set or null, because addresses differ from run to run
        // and could not be compared. The target's index is not part of the entry.
        Made.push_back(Call("SetRenderTarget", surface != nullptr));
        return Real->SetRenderTarget(index, surface);
    }
    HRESULT SetDepthStencilSurface(IDirect3DSurface9* surface) override
    {
        Made.push_back(Call("SetDepthStencilSurface", surface != nullptr));
        return Real->SetDepthStencilSurface(surface);
    }
    HRESULT SetViewport(const D3DVIEWPORT9& viewport) override
    {
        // Position and size are noted, the depth range is not.
        Made.push_back(Call("SetViewport", viewport.X, viewport.Y, viewport.Width, viewport.Height));
        return Real->SetViewport(viewport);
    }

    HRESULT SetRenderState(D3DRENDERSTATETYPE state, uint32_t value) override
    {
        // Direct3D 9 takes float states as their bit pattern, so 1.0f appears here as 1065353216.
        Made.push_back(Call("SetRenderState", state, value));
        return Real->SetRenderState(state, value);
    }
    HRESULT SetSamplerState(uint32_t stage, D3DSAMPLERSTATETYPE state, uint32_t value) override
    {
        Made.push_back(Call("SetSamplerState", stage, state, value));
        return Real->SetSamplerState(stage, state, value);
    }
    HRESULT SetTextureStageState(uint32_t stage, D3DTEXTURESTAGESTATETYPE state, uint32_t value) override
    {
        Made.push_back(Call("SetTextureStageState", stage, state, value));
        return Real->SetTextureStageState(stage, state, value);
    }
    HRESULT SetTransform(D3DTRANSFORMSTATETYPE state, const D3DMATRIX& matrix) override
    {
        // Only which matrix is set is noted, not its contents, so two different world matrices
        // leave the same entry.
        Made.push_back(Call("SetTransform", state));
        return Real->SetTransform(state, matrix);
    }
    HRESULT SetMaterial(const D3DMATERIAL9& material) override
    {
        Made.push_back(Call("SetMaterial"));
        return Real->SetMaterial(material);
    }
    HRESULT SetLight(uint32_t index, const D3DLIGHT9& light) override
    {
        // The light's type is noted, but its colour and direction are not.
        Made.push_back(Call("SetLight", index, light.Type));
        return Real->SetLight(index, light);
    }
    HRESULT LightEnable(uint32_t index, bool enable) override
    {
        Made.push_back(Call("LightEnable", index, enable));
        return Real->LightEnable(index, enable);
    }

    HRESULT SetTexture(uint32_t stage, IDirect3DTexture9* texture) override
    {
        Made.push_back(Call("SetTexture", stage, texture != nullptr));
        return Real->SetTexture(stage, texture);
    }
    HRESULT SetStreamSource(uint32_t stream, IDirect3DVertexBuffer9* buffer, uint32_t offset, uint32_t stride) override
    {
        // The offset is not noted, so a change of offset alone looks like a repeated call.
        Made.push_back(Call("SetStreamSource", stream, stride));
        return Real->SetStreamSource(stream, buffer, offset, stride);
    }
    HRESULT SetIndices(IDirect3DIndexBuffer9* buffer) override
    {
        Made.push_back(Call("SetIndices", buffer != nullptr));
        return Real->SetIndices(buffer);
    }
    HRESULT SetVertexDeclaration(IDirect3DVertexDeclaration9* declaration) override
    {
        // Carries no number at all: a test can count these calls but can't tell one declaration
        // from another.
        Made.push_back(Call("SetVertexDeclaration"));
        return Real->SetVertexDeclaration(declaration);
    }
    HRESULT SetVertexShader(IDirect3DVertexShader9* shader) override
    {
        Made.push_back(Call("SetVertexShader", shader != nullptr));
        return Real->SetVertexShader(shader);
    }
    HRESULT SetPixelShader(IDirect3DPixelShader9* shader) override
    {
        Made.push_back(Call("SetPixelShader", shader != nullptr));
        return Real->SetPixelShader(shader);
    }

    HRESULT BeginScene() override
    {
        Made.push_back(Call("BeginScene"));
        return Real->BeginScene();
    }
    HRESULT EndScene() override
    {
        Made.push_back(Call("EndScene"));
        return Real->EndScene();
    }
    HRESULT Clear(const D3DRECT* rectangle, uint32_t flags, D3DCOLOR colour, float z, uint32_t stencil) override
    {
        // Forwarded without an entry, so a list of calls doesn't show where a frame was cleared.
        return Real->Clear(rectangle, flags, colour, z, stencil);
    }
    HRESULT DrawPrimitive(D3DPRIMITIVETYPE type, uint32_t startVertex, uint32_t primitiveCount) override
    {
        // The type is noted as its Direct3D number, so a strip of two triangles from vertex 0
        // reads "DrawPrimitive 5 0 2".
        Made.push_back(Call("DrawPrimitive", type, startVertex, primitiveCount));
        return Real->DrawPrimitive(type, startVertex, primitiveCount);
    }
    HRESULT DrawIndexedPrimitive(D3DPRIMITIVETYPE type, int32_t baseVertex, uint32_t minimumIndex, uint32_t vertexCount,
                                 uint32_t startIndex, uint32_t primitiveCount) override
    {
        // The minimum index and the vertex count are left out of the entry, though the real device
        // gets them.
        Made.push_back(Call("DrawIndexedPrimitive", type, baseVertex, startIndex, primitiveCount));
        return Real->DrawIndexedPrimitive(type, baseVertex, minimumIndex, vertexCount, startIndex, primitiveCount);
    }

private:
    // Holds a share in the real device, which therefore lives at least as long as this wrapper.
    Ref<IDirect3DDevice9> Real;
    Calls& Made;
};

// Makes recording devices.
class RecordingDirect3D : public IDirect3D9
{
public:
    // The list is passed on to each device made here and must outlive them all.
    explicit RecordingDirect3D(Calls& made) : Made(made) {}

    // This and the three queries below give the real adapter's answers, so a test that depends on
    // them depends on the machine.
    uint32_t GetAdapterCount() const override { return Real->GetAdapterCount(); }
    HRESULT GetDeviceCaps(uint32_t adapter, D3DCAPS9& caps) const override
    {
        return Real->GetDeviceCaps(adapter, caps);
    }
    HRESULT CheckDeviceMultiSampleType(uint32_t adapter, D3DFORMAT format, bool windowed, uint32_t type) const override
    {
        return Real->CheckDeviceMultiSampleType(adapter, format, windowed, type);
    }
    HRESULT CheckDeviceFormat(uint32_t adapter, D3DFORMAT backBuffer, D3DUSAGE usage, D3DFORMAT format) const override
    {
        return Real->CheckDeviceFormat(adapter, backBuffer, usage, format);
    }
    // Answers what the test has chosen instead of asking about the window, so both cases can be
    // tried on one machine.
    bool DrawsInSoftware(Window&) const override { return IsSoftware; }
    Ref<IDirect3DDevice9> CreateDevice(uint32_t adapter, Window& window, D3DCREATE vertexProcessing,
                                       const D3DPRESENT_PARAMETERS& parameters) override
    {
        // Copied before the device is made, so a test can read what was asked for even if the
        // creation fails.
        Parameters = parameters;
        Ref device = Real->CreateDevice(adapter, window, vertexProcessing, parameters);
        // A failed creation must stay null. A wrapper around nothing would look like success and
        // crash on its first forwarded call.
        return device ? Ref<IDirect3DDevice9>(new RecordingDevice(device, Made)) : nullptr;
    }

    // Holds the parameters of the latest CreateDevice call and is all zero before the first. A
    // later Reset doesn't update it.
    D3DPRESENT_PARAMETERS Parameters{};
    // Set this before creating the renderer whose choices it should influence.
    bool IsSoftware = false;

private:
    Ref<IDirect3D9> Real = Direct3DCreate9(D3D_SDK_VERSION);
    Calls& Made;
};
