/*
 * Reads the capabilities of one adapter when the object is made, and asks Direct3D anew for each
 * question about a format. Both public questions end in IsFormatOk and differ in the usage bits
 * they hand to it.
 */
#include "engine/gfx/gfxRendererCaps.h"

#include "engine/gfx/Formats.h"
#include "Lib_Base/Inc/Output.h"

namespace QZ3D
{
constexpr D3DFORMAT BackBufferFormat = D3DFMT_A8R8G8B8;

gfxRendererCaps::gfxRendererCaps(Ref<IDirect3D9> direct3D, uint32_t adapter) : Direct3D(direct3D), Adapter(adapter)
{
    if (Direct3D->GetDeviceCaps(Adapter, DeviceCaps) != D3D_OK)
    {
        PrintLine("Retrieve device caps failed!");
    }
}

bool gfxRendererCaps::IsTextureFormatOk(gfxTextureKind kind, gfxFormat format) const
{
    bool isTarget = kind == gfxTextureKind::RenderTarget;
    return IsFormatOk(isTarget ? D3DUSAGE_DYNAMIC | D3DUSAGE_RENDERTARGET : D3DUSAGE_DYNAMIC, format);
}

bool gfxRendererCaps::CanAutoGenMipmaps(gfxTextureKind kind, gfxFormat format) const
{
    constexpr D3DUSAGE besides[] = {D3DUSAGE_NONE, D3DUSAGE_DYNAMIC, D3DUSAGE_RENDERTARGET};
    // The general ability comes first: without it the format is not even asked about.
    return DeviceCaps.CanAutoGenMipmap && IsFormatOk(D3DUSAGE_AUTOGENMIPMAP | Translate(besides, kind), format);
}

bool gfxRendererCaps::IsFormatOk(D3DUSAGE usage, gfxFormat format) const
{
    return Direct3D->CheckDeviceFormat(Adapter, BackBufferFormat, usage, ToD3DFormat(format)) == D3D_OK;
}
}
