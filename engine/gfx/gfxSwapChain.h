#pragma once

#include "engine/gfx/gfxRenderTarget.h"
#include "engine/math/Geometry.h"

#include <optional>

namespace QZ3D
{
// The back buffer and its way into the window.
class gfxSwapChain
{
public:
    gfxRenderTarget& GetRenderTarget() { return Target; }

    bool Present();
    // The part of the back buffer to show, and where in the window; without a rectangle the whole of it.
    void SetSourceRect(const std::optional<Rect>& rectangle) { Source = rectangle; }
    void SetDestRect(const std::optional<Rect>& rectangle) { Destination = rectangle; }

private:
    friend class gfxRenderer;
    // The renderer puts them back after each reset.
    void TakeFrom(IDirect3DDevice9& device);
    void Release();

    Ref<IDirect3DSwapChain9> Chain;
    gfxRenderTarget Target;
    std::optional<Rect> Source, Destination;
};
}
