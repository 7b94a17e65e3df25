#pragma once

#include "engine/gfx/Codes.h"
#include "platform/d3d9/D3d9.h"

namespace QZ3D
{
// What the device of one adapter can do.
class gfxRendererCaps
{
public:
    gfxRendererCaps(Ref<IDirect3D9> direct3D, uint32_t adapter);

    const D3DCAPS9& GetDeviceCaps() const { return DeviceCaps; }
    bool IsTextureFormatOk(gfxTextureKind kind, gfxFormat format) const;
    // Whether the device makes the smaller levels of such a texture by itself.
    bool CanAutoGenMipmaps(gfxTextureKind kind, gfxFormat format) const;

private:
    bool IsFormatOk(D3DUSAGE usage, gfxFormat format) const;

    Ref<IDirect3D9> Direct3D;
    uint32_t Adapter;
    D3DCAPS9 DeviceCaps{};
};
}
