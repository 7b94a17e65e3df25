#pragma once

#include "engine/gfx/gfxResource.h"
#include "engine/gfx/gfxViewport.h"
#include "platform/d3d9/D3d9.h"

#include <memory>

namespace QZ3D
{
class gfxTexture;

// What a draw writes to: the largest level of a render-target texture, or the back buffer.
class gfxRenderTarget final : public gfxResource
{
public:
    gfxRenderTarget() = default; // for a back buffer
    gfxRenderTarget(gfxTexture& texture, bool withDepth) : Texture(&texture), HasDepth(withDepth) {} // still empty
    ~gfxRenderTarget() override;

    uint32_t GetWidth() const { return Width; }
    uint32_t GetHeight() const { return Height; }
    gfxViewport GetWhole() const { return {.Right = float(Width), .Bottom = float(Height)}; }

    // Null while a lost device is not back. Without depth, the depth surface of the target before stays in use.
    IDirect3DSurface9* GetColourSurface() const { return Colour.Get(); }
    IDirect3DSurface9* GetDepthSurface() const { return Depth.Get(); }
    void SetSurfaces(Ref<IDirect3DSurface9> colour, Ref<IDirect3DSurface9> depth);

    const char* GetTypeName() const override { return "GFXRES_RENDERTARGET"; }
    void ReleaseForReset() override;
    bool Restore() override;
    void ReleaseAll() override { ReleaseForReset(); }

private:
    gfxTexture* Texture = nullptr;
    bool HasDepth = false;
    Ref<IDirect3DSurface9> Colour, Depth;
    uint32_t Width = 0, Height = 0;
};

// The texture must outlive the target. Null when it is no render target or the device refuses the depth surface.
std::unique_ptr<gfxRenderTarget> CreateRenderTarget(gfxTexture& texture, bool withDepth);
}
