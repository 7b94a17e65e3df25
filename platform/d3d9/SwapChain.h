#pragma once

#include "platform/d3d9/Surface.h"

class SwapChain final : public IDirect3DSwapChain9
{
public:
    // Null when the card cannot make such a back buffer.
    static Ref<SwapChain> Make(Window& window, const D3DPRESENT_PARAMETERS& parameters);
    ~SwapChain();

    Ref<IDirect3DSurface9> GetBackBuffer(uint32_t index) override;
    HRESULT Present(const D3DRECT* source, const D3DRECT* destination) override;

private:
    SwapChain(Window& window, Ref<PlainSurface> backBuffer);
    void Show(const D3DRECT& source, const D3DRECT& destination, int32_t windowHeight) const;

    Window& Shown;
    Ref<PlainSurface> BackBuffer;
    Ref<PlainSurface> Resolved; // one sample for each pixel; null when the back buffer has no more itself
    GLuint BackFramebuffer = 0, ResolvedFramebuffer = 0;
};
