#pragma once

#include "engine/gfx/Codes.h"
#include "engine/gfx/gfxResource.h"
#include "engine/math/Geometry.h"
#include "platform/d3d9/D3d9.h"

#include <memory>
#include <string_view>

namespace QZ3D
{
// Made by the functions below.
class gfxTexture final : public gfxResource
{
public:
    gfxTexture(Ref<IDirect3DTexture9> texture, gfxTextureKind kind);
    ~gfxTexture() override;

    uint32_t GetWidth() const { return Width; }
    uint32_t GetHeight() const { return Height; }
    gfxFormat GetFormat() const { return Format; }
    uint32_t GetLevelCount() const { return LevelCount; }

    // The first texel of the rectangle, or of the whole level. The next row begins one width of the level later; rows
    // of DXT textures are rows of blocks. Null when it cannot be locked.
    void* Lock(uint32_t level, const Rect* rectangle = nullptr);
    void Unlock(uint32_t level);

    // Copies texels of 32 bits, in packed rows, into the largest level and makes the others anew. False, with nothing
    // written, when the rectangle leaves the texture or its texels have another size.
    bool Fill(const void* texels, uint32_t x, uint32_t y, uint32_t width, uint32_t height);

    // As a DDS file.
    bool SaveToFile(std::string_view path) const;

    // Null while a lost device is not back.
    IDirect3DTexture9* GetD3DTexture() const { return Texture.Get(); }

    const char* GetTypeName() const override { return "GFXRES_TEXTURE"; }
    void ReleaseForReset() override;
    bool Restore() override;
    void ReleaseAll() override;

private:
    Ref<IDirect3DTexture9> Texture;
    gfxTextureKind Kind;
    gfxFormat Format;
    uint32_t Width, Height;
    uint32_t LevelCount;
};

// Levels of CreateTexture: this, 0 for all down to one texel, or their number. A render target has one.
constexpr int32_t MipmapsByDevice = -1;

// Null when the format is unknown or not to be had for that kind, or the device refuses.
std::unique_ptr<gfxTexture> CreateTexture(uint32_t width, uint32_t height, gfxFormat format, gfxTextureKind kind,
                                          bool inSystemMemory = false, int32_t levels = 1);

enum class MipMode
{
    AsInFile,
    FullChain
};
// Null, with a log line, when the file is missing or damaged.
std::unique_ptr<gfxTexture> CreateTextureFromFile(std::u16string_view path,
                                                  gfxTextureKind kind = gfxTextureKind::Managed,
                                                  bool inSystemMemory = false, MipMode mipMode = MipMode::AsInFile);
}
