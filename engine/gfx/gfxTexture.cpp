/*
 * Makes textures on the renderer's device, empty or from a file, and lets callers lock, fill and
 * save them. Both creation functions end in WrapTexture, which registers the new object. The
 * constructor reads size, format and level count back from the device, and Lock, Fill and Restore
 * rely on these values. A render target gives up its texture before a reset, and Restore makes a
 * new one through MakeTexture.
 */
#include "engine/gfx/gfxTexture.h"

#include "engine/gfx/Formats.h"
#include "engine/gfx/gfxRenderer.h"
#include "platform/d3d9/D3dx9.h"

#include <bit>
#include <cstring>
#include <iterator>

namespace QZ3D
{
namespace
{
constexpr uint32_t TexelSize = 4; // of Fill

// Fill copies four bytes for each texel, so a format may stand here only if its texels are that
// large.
bool HasTexelsOf32Bits(gfxFormat format)
{
    switch (format)
    {
    case gfxFormat::A8R8G8B8:
    case gfxFormat::A8B8G8R8:
    case gfxFormat::X8R8G8B8:
    case gfxFormat::X8B8G8R8:
    case gfxFormat::A2R10G10B10:
    case gfxFormat::A2B10G10R10:
    case gfxFormat::R32F: return true;
    default: return false;
    }
}

// Indexed by the number of the kind, so the order must follow gfxTextureKind. IsKnown guards the
// index.
constexpr D3DUSAGE Usages[] = {D3DUSAGE_NONE, D3DUSAGE_DYNAMIC, D3DUSAGE_RENDERTARGET};

D3DPOOL PoolOf(gfxTextureKind kind, bool inSystemMemory)
{
    if (kind == gfxTextureKind::Managed)
    {
        return D3DPOOL_MANAGED;
    }
    // The wish for system memory counts for Dynamic alone; a render target lies in the default
    // pool whatever the caller asks.
    return kind == gfxTextureKind::Dynamic && inSystemMemory ? D3DPOOL_SYSTEMMEM : D3DPOOL_DEFAULT;
}

bool IsKnown(gfxTextureKind kind)
{
    return size_t(kind) < std::size(Usages);
}

Ref<IDirect3DTexture9> MakeTexture(gfxRenderer& renderer, uint32_t width, uint32_t height, gfxFormat format,
                                   gfxTextureKind kind, bool inSystemMemory, int32_t levels)
{
    const gfxRendererCaps& caps = renderer.GetCaps();
    D3DFORMAT wanted = ToD3DFormat(format);
    if (wanted == D3DFMT_UNKNOWN || !IsKnown(kind) ||
        (kind == gfxTextureKind::Dynamic && !caps.IsTextureFormatOk(kind, format)))
    {
        return nullptr;
    }
    IDirect3DDevice9& device = renderer.GetDevice();
    D3DPOOL pool = PoolOf(kind, inSystemMemory);
    // May differ from the wanted format when the device cannot do that one, which is why the
    // constructor asks the finished texture for its format.
    D3DFORMAT possible = D3DXCheckTextureRequirements(device, wanted, pool);
    D3DUSAGE usage = Usages[size_t(kind)];
    if (kind == gfxTextureKind::RenderTarget)
    {
        // Whatever number of levels the caller gave, a render target has one.
        levels = 1;
    }
    else if (levels == MipmapsByDevice)
    {
        bool byDevice = caps.CanAutoGenMipmaps(kind, format);
        usage = byDevice ? usage | D3DUSAGE_AUTOGENMIPMAP : usage;
        // With the device's help the chain goes down to the smallest level; without it the texture
        // has just the largest one.
        levels = byDevice ? int32_t(D3DX_FULL_CHAIN) : 1;
    }

    Ref<IDirect3DTexture9> texture;
    HRESULT result = D3DXCreateTexture(device, width, height, uint32_t(levels), usage, possible, pool, texture);
    if (result == D3DERR_OUTOFVIDEOMEMORY)
    {
        D3DXCreateTexture(device, width, height, uint32_t(levels), D3DUSAGE_DYNAMIC, possible, pool, texture);
    }
    return texture;
}

std::unique_ptr<gfxTexture> WrapTexture(const Ref<IDirect3DTexture9>& texture, gfxTextureKind kind)
{
    if (!texture)
    {
        return nullptr;
    }
    auto made = std::make_unique<gfxTexture>(texture, kind);
    AddResource(*made);
    return made;
}
}

std::unique_ptr<gfxTexture> CreateTexture(uint32_t width, uint32_t height, gfxFormat format, gfxTextureKind kind,
                                          bool inSystemMemory, int32_t levels)
{
    gfxRenderer* renderer = GetRenderer();
    if (!renderer)
    {
        return nullptr;
    }
    return WrapTexture(MakeTexture(*renderer, width, height, format, kind, inSystemMemory, levels), kind);
}

std::unique_ptr<gfxTexture> CreateTextureFromFile(std::u16string_view path, gfxTextureKind kind, bool inSystemMemory,
                                                  MipMode mipMode)
{
    gfxRenderer* renderer = GetRenderer();
    if (!renderer || !IsKnown(kind))
    {
        return nullptr;
    }
    uint32_t levels = mipMode == MipMode::AsInFile ? D3DX_FROM_FILE : D3DX_FULL_CHAIN;
    return WrapTexture(D3DXCreateTextureFromFileExW(renderer->GetDevice(), path, levels, Usages[size_t(kind)],
                                                    PoolOf(kind, inSystemMemory)),
                       kind);
}

gfxTexture::gfxTexture(Ref<IDirect3DTexture9> texture, gfxTextureKind kind) : Texture(texture), Kind(kind)
{
    // Level 0 is the largest, so its size is the size of the texture.
    D3DSURFACE_DESC largest = Texture->GetLevelDesc(0);
    Format = FromD3DFormat(largest.Format);
    Width = largest.Width;
    Height = largest.Height;
    LevelCount = Texture->GetLevelCount();
}

gfxTexture::~gfxTexture()
{
    if (gfxRenderer* renderer = GetRenderer())
    {
        renderer->Forget(*this);
    }
}

void* gfxTexture::Lock(uint32_t level, const Rect* rectangle)
{
    if (!Texture || level >= LevelCount)
    {
        return nullptr;
    }
    if (!rectangle)
    {
        return Texture->LockRect(level, nullptr);
    }
    // The cast copies the bits, so Rect must have the size and the field order of D3DRECT.
    D3DRECT part = std::bit_cast<D3DRECT>(*rectangle);
    return Texture->LockRect(level, &part);
}

void gfxTexture::Unlock(uint32_t level)
{
    if (Texture)
    {
        Texture->UnlockRect(level);
    }
}

bool gfxTexture::Fill(const void* texels, uint32_t x, uint32_t y, uint32_t width, uint32_t height)
{
    // Subtracts instead of adding x and width, whose sum could wrap around. With Width 256 and x
    // 200, 56 texels remain, so a width of 100 fails. Testing x first keeps the difference from
    // going below zero.
    bool inside = x <= Width && width <= Width - x && y <= Height && height <= Height - y;
    if (!texels || !inside || !HasTexelsOf32Bits(Format))
    {
        return false;
    }
    // An empty part inside the texture counts as done, without a lock.
    if (width == 0 || height == 0)
    {
        return true;
    }
    Rect rectangle{int32_t(x), int32_t(y), int32_t(x + width), int32_t(y + height)};
    auto* target = static_cast<std::byte*>(Lock(0, &rectangle));
    if (!target)
    {
        return false;
    }
    auto* source = static_cast<const std::byte*>(texels);
    for (uint32_t row = 0; row < height; ++row)
    {
        // The source rows follow each other without gaps: with a width of 16, row 2 starts at byte
        // 2 * 16 * 4 = 128.
        std::memcpy(target + size_t(row) * Width * TexelSize, source + size_t(row) * width * TexelSize,
                    size_t(width) * TexelSize);
    }
    Unlock(0);
    if (LevelCount > 1)
    {
        Texture->GenerateMipSubLevels();
    }
    return true;
}

bool gfxTexture::SaveToFile(std::string_view path) const
{
    return Texture && D3DXSaveTextureToFileA(path, *Texture) == D3D_OK;
}

void gfxTexture::ReleaseForReset()
{
    // Direct3D 9 refuses a reset while a render target is alive. Size, format and kind stay in the
    // object for Restore.
    if (Kind == gfxTextureKind::RenderTarget)
    {
        Texture = nullptr;
    }
}

bool gfxTexture::Restore()
{
    gfxRenderer* renderer = GetRenderer();
    // A texture that was never given up is left alone and counts as restored. A new one has the
    // old size and format, but not the old picture.
    if (!Texture && renderer)
    {
        Texture = MakeTexture(*renderer, Width, Height, Format, Kind, false, 1);
    }
    return bool(Texture);
}

void gfxTexture::ReleaseAll()
{
    // From here on Lock gives null and SaveToFile gives false, while the object itself stays with
    // its owner.
    Texture = nullptr;
}
}
