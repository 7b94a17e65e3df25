#pragma once

#include "engine/gfx/gfxLight.h"
#include "engine/math/Geometry.h"
#include "platform/d3d9/D3d9.h"
#include "platform/d3d9/RenderStates.h"

#include <array>
#include <optional>

namespace QZ3D
{
// The device states that no texture stage has: what the device holds, and what the next draw wants. Asking costs a
// comparison; only a commit speaks to the device, and only about what differs.
class gfxRenderState
{
public:
    static constexpr uint32_t LightCount = 8;

    void Request(D3DRENDERSTATETYPE state, uint32_t value)
    {
        Changed |= Requested[state] != value;
        Requested[state] = value;
    }
    // Null switches the light off.
    void RequestLight(uint32_t index, const gfxLight* light);
    void RequestClipRectEnable(bool enable);
    void RequestClipRect(const Rect& rectangle);

    // At once, and again whenever the clip rectangle is switched off.
    HRESULT SetViewport(IDirect3DDevice9& device, const Rect& rectangle);

    void Commit(IDirect3DDevice9& device)
    {
        if (Changed)
        {
            SendChanges(device);
        }
    }

private:
    void SendChanges(IDirect3DDevice9& device);
    void Send(IDirect3DDevice9& device, D3DRENDERSTATETYPE state);
    void SendLights(IDirect3DDevice9& device);
    void SendFog(IDirect3DDevice9& device);
    HRESULT SendViewport(IDirect3DDevice9& device, const Rect& rectangle);
    void SendAlphaTest(IDirect3DDevice9& device);

    bool Changed = false;
    RenderStates Requested, Applied;
    std::array<std::optional<gfxLight>, LightCount> RequestedLights, AppliedLights;

    bool ClipEnabled = false;
    Rect ClipRect;
    Rect FullViewport, DeviceViewport;
};
}
