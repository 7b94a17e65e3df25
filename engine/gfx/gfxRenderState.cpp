/*
 * Collects the render states, lights and clip rectangle that the next draw wants and sends the
 * device what differs from what it holds. Requests write to the Requested side and set Changed;
 * SendChanges copies them to the Applied side as it sends them. The viewport is the exception,
 * since SetViewport speaks to the device at once. States that have no effect at the moment may
 * stay different on the two sides until the state they depend on is switched on.
 */
#include "engine/gfx/gfxRenderState.h"

#include "engine/gfx/Codes.h"

#include <algorithm>
#include <bit>

namespace QZ3D
{
namespace
{
// In the order of gfxLightType, which is not the order of Direct3D's own numbers.
constexpr D3DLIGHTTYPE LightTypes[] = {D3DLIGHT_POINT, D3DLIGHT_DIRECTIONAL, D3DLIGHT_SPOT};

D3DLIGHT9 ToD3DLight(const gfxLight& light)
{
    return {
        .Type = Translate(LightTypes, light.Type),
        .Diffuse = ToFloats(light.Diffuse),
        .Specular = ToFloats(light.Specular),
        .Position = std::bit_cast<D3DVECTOR>(light.Position),
        .Direction = std::bit_cast<D3DVECTOR>(light.Direction),
        .Range = light.Range,
        .Falloff = light.Falloff,
        .Attenuation0 = light.ConstantAttenuation,
        .Attenuation1 = light.LinearAttenuation,
        .Attenuation2 = light.QuadraticAttenuation,
        .Theta = light.InnerCone,
        .Phi = light.OuterCone,
    };
}
}

void gfxRenderState::RequestLight(uint32_t index, const gfxLight* light)
{
    if (index >= LightCount)
    {
        return;
    }
    // The light is copied, so the caller may change or destroy its own afterwards. SendLights does
    // the comparing, so asking for the same light again costs one pass but no device call.
    RequestedLights[index] = light ? std::optional(*light) : std::nullopt;
    Changed = true;
}

void gfxRenderState::RequestClipRectEnable(bool enable)
{
    Changed |= ClipEnabled != enable;
    ClipEnabled = enable;
}

void gfxRenderState::RequestClipRect(const Rect& rectangle)
{
    Changed |= ClipRect != rectangle;
    ClipRect = rectangle;
}

HRESULT gfxRenderState::SetViewport(IDirect3DDevice9& device, const Rect& rectangle)
{
    FullViewport = rectangle;
    Changed = true; // the clip rectangle takes its place again
    return SendViewport(device, rectangle);
}

HRESULT gfxRenderState::SendViewport(IDirect3DDevice9& device, const Rect& rectangle)
{
    if (DeviceViewport == rectangle)
    {
        return D3D_OK;
    }
    // The rectangle is remembered as it was asked for, before clamping, so that the comparison
    // above recognises the same request.
    DeviceViewport = rectangle;
    // A rectangle that was cut away entirely shows nothing. Layouts may hold any numbers, but drivers have no viewports
    // much wider than a screen.
    constexpr int32_t farthest = 8192;
    int32_t left = std::clamp(rectangle.Left, -farthest, farthest);
    int32_t top = std::clamp(rectangle.Top, -farthest, farthest);
    // Left is clamped first and serves as the lower bound here, so the width is never negative:
    // Left 100 and Right 50 give 0, while Left 10 and Right 9000 give 8182.
    int32_t width = std::clamp(rectangle.Right, left, farthest) - left;
    int32_t height = std::clamp(rectangle.Bottom, top, farthest) - top;
    return device.SetViewport({left, top, width, height, 0.0f, 1.0f});
}

// What a state that is off depends on waits until it is on again.
void gfxRenderState::SendChanges(IDirect3DDevice9& device)
{
    for (auto state : {D3DRS_CULLMODE, D3DRS_FILLMODE, D3DRS_LIGHTING, D3DRS_AMBIENT})
    {
        Send(device, state);
    }
    // Applied already holds the new switch, as it was sent just above. Lights requested while
    // lighting is off are still different when it comes on, and are sent then.
    if (Applied[D3DRS_LIGHTING])
    {
        SendLights(device);
    }
    SendFog(device);
    for (auto state : {D3DRS_SRCBLEND, D3DRS_DESTBLEND, D3DRS_ALPHABLENDENABLE, D3DRS_BLENDFACTOR, D3DRS_TEXTUREFACTOR})
    {
        Send(device, state);
    }
    SendViewport(device, ClipEnabled ? ClipRect : FullViewport);
    Send(device, D3DRS_ZENABLE);
    if (Applied[D3DRS_ZENABLE])
    {
        Send(device, D3DRS_ZWRITEENABLE);
        Send(device, D3DRS_ZFUNC);
    }
    // Unlike the z states, these are sent even while the stencil is off.
    for (auto state : {D3DRS_STENCILENABLE, D3DRS_STENCILFUNC, D3DRS_STENCILREF, D3DRS_STENCILMASK, D3DRS_STENCILFAIL,
                       D3DRS_STENCILZFAIL, D3DRS_STENCILPASS, D3DRS_MULTISAMPLEANTIALIAS})
    {
        Send(device, state);
    }
    SendAlphaTest(device);
    // Has to come last, because SendAlphaTest may call Request, which sets Changed again.
    Changed = false;
}

void gfxRenderState::Send(IDirect3DDevice9& device, D3DRENDERSTATETYPE state)
{
    if (Applied[state] != Requested[state])
    {
        Applied[state] = Requested[state];
        device.SetRenderState(state, Requested[state]);
    }
}

void gfxRenderState::SendLights(IDirect3DDevice9& device)
{
    for (uint32_t i = 0; i < LightCount; ++i)
    {
        if (AppliedLights[i] == RequestedLights[i])
        {
            continue;
        }
        // A light that goes off needs no new values, only the LightEnable below. One that merely
        // moves gets SetLight without LightEnable.
        if (RequestedLights[i])
        {
            device.SetLight(i, ToD3DLight(*RequestedLights[i]));
        }
        if (AppliedLights[i].has_value() != RequestedLights[i].has_value())
        {
            device.LightEnable(i, RequestedLights[i].has_value());
        }
        AppliedLights[i] = RequestedLights[i];
    }
}

void gfxRenderState::SendFog(IDirect3DDevice9& device)
{
    // Vertex and table fog are never on together.
    for (auto mode : {D3DRS_FOGTABLEMODE, D3DRS_FOGVERTEXMODE})
    {
        if (Requested[mode] == D3DFOG_NONE)
        {
            Send(device, mode);
        }
    }
    for (auto state : {D3DRS_FOGENABLE, D3DRS_FOGVERTEXMODE, D3DRS_FOGTABLEMODE, D3DRS_FOGCOLOR, D3DRS_FOGSTART,
                       D3DRS_FOGEND, D3DRS_FOGDENSITY})
    {
        Send(device, state);
    }
}

void gfxRenderState::SendAlphaTest(IDirect3DDevice9& device)
{
    if (Applied[D3DRS_ALPHAFUNC] != Requested[D3DRS_ALPHAFUNC])
    {
        Request(D3DRS_ALPHATESTENABLE, Requested[D3DRS_ALPHAFUNC] != D3DCMP_NEVER);
        Send(device, D3DRS_ALPHATESTENABLE);
        Send(device, D3DRS_ALPHAFUNC);
    }
    // The reference means nothing when every pixel passes, so it waits for another comparison.
    if (Applied[D3DRS_ALPHAFUNC] != D3DCMP_ALWAYS)
    {
        Send(device, D3DRS_ALPHAREF);
    }
}
}
