/*
 * Creates a texture through Texture::Make and hands it on as the interface type with Make's
 * result; device and pool play no part.
 */
#include "platform/d3d9/D3dx9.h"
#include "platform/d3d9/Texture.h"

HRESULT D3DXCreateTexture(IDirect3DDevice9&, uint32_t width, uint32_t height, uint32_t levels, D3DUSAGE usage,
                          D3DFORMAT format, D3DPOOL, Ref<IDirect3DTexture9>& texture)
{
    Ref<Texture> made;
    HRESULT result = Texture::Make(width, height, levels, usage, format, made);
    texture = made;
    return result;
}
