/*
 * Gives a texture the surfaces that a draw can write to, and makes them again after a device
 * reset. CreateRenderTarget fills a new target through the same Restore that serves after a reset,
 * and registers it only if that worked. Restore needs the texture's own device object, so the
 * texture has to be restored before the target.
 */
#include "engine/gfx/gfxRenderTarget.h"

#include "engine/gfx/gfxRenderer.h"
#include "engine/gfx/gfxTexture.h"

namespace QZ3D
{
std::unique_ptr<gfxRenderTarget> CreateRenderTarget(gfxTexture& texture, bool withDepth)
{
    auto target = std::make_unique<gfxRenderTarget>(texture, withDepth);
    if (!target->Restore())
    {
        return nullptr;
    }
    AddResource(*target);
    return target;
}

gfxRenderTarget::~gfxRenderTarget()
{
    if (gfxRenderer* renderer = GetRenderer())
    {
        renderer->Forget(*this);
    }
}

void gfxRenderTarget::SetSurfaces(Ref<IDirect3DSurface9> colour, Ref<IDirect3DSurface9> depth)
{
    Colour = colour;
    Depth = depth;
    // Without a colour surface the old width and height stay.
    if (Colour)
    {
        D3DSURFACE_DESC description = Colour->GetDesc();
        Width = description.Width;
        Height = description.Height;
    }
}

void gfxRenderTarget::ReleaseForReset()
{
    Colour = nullptr;
    Depth = nullptr;
}

bool gfxRenderTarget::Restore()
{
    gfxRenderer* renderer = GetRenderer();
    if (!renderer || !Texture->GetD3DTexture())
    {
        return false;
    }
    Ref<IDirect3DSurface9> colour = Texture->GetD3DTexture()->GetSurfaceLevel(0);
    if (!colour || !(colour->GetDesc().Usage & D3DUSAGE_RENDERTARGET))
    {
        return false;
    }
    Ref<IDirect3DSurface9> depth;
    // The depth surface is made before anything is stored, so a refusal leaves the target as it
    // was.
    if (HasDepth)
    {
        depth = renderer->GetDevice().CreateDepthStencilSurface(Texture->GetWidth(), Texture->GetHeight(), D3DFMT_D16,
                                                                0, 0);
        if (!depth)
        {
            return false;
        }
    }
    SetSurfaces(colour, depth);
    return true;
}
}
