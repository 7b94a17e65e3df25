/*
 * Shows the back buffer and holds the chain together with the target that wraps its surfaces.
 * Between Release and the next TakeFrom there is no chain, and Present returns false.
 */
#include "engine/gfx/gfxSwapChain.h"

#include "Lib_Base/Inc/Output.h"

#include <bit>

namespace QZ3D
{
bool gfxSwapChain::Present()
{
    // The empty Rect is a mere filler: without a rectangle, Present gets a null pointer.
    auto source = std::bit_cast<D3DRECT>(Source.value_or(Rect()));
    auto destination = std::bit_cast<D3DRECT>(Destination.value_or(Rect()));
    return Chain && Chain->Present(Source ? &source : nullptr, Destination ? &destination : nullptr) == D3D_OK;
}

void gfxSwapChain::TakeFrom(IDirect3DDevice9& device)
{
    Chain = device.GetSwapChain(0);
    if (!Chain)
    {
        PrintLine("Swap chain error");
    }
    Ref<IDirect3DSurface9> depth = device.GetDepthStencilSurface();
    if (!depth)
    {
        PrintLine("Depth(Stencil) surface error");
    }
    Target.SetSurfaces(Chain ? Chain->GetBackBuffer(0) : nullptr, depth);
}

void gfxSwapChain::Release()
{
    Target.ReleaseForReset();
    Chain = nullptr;
}
}
