#pragma once

#include "engine/gfx/gfxTexture.h"

#include <memory>
#include <string>

namespace UI
{
// A picture that widgets show parts of: a file, a page of letters, or what somebody draws into. GUIRenderManager owns
// them all, and they stay as long as it does.
class GUITexture
{
public:
    enum class Kind : uint8_t
    {
        Picture, // from a file
        Glyphs,
        Target // something else draws into it
    };

    GUITexture(std::string name, Kind kind) : Name(std::move(name)), Type(kind) {}

    const std::string& GetName() const { return Name; }
    Kind GetKind() const { return Type; }

    // 0 for one that cannot be loaded.
    uint32_t GetWidth() const { return Width; }
    uint32_t GetHeight() const { return Height; }

    // Null without a device, or for a broken file. Loads again what had to make room.
    QZ3D::gfxTexture* GetEngineTexture();

private:
    friend class GUIRenderManager;

    std::string Name;
    Kind Type;
    uint32_t Width = 0, Height = 0;
    std::unique_ptr<QZ3D::gfxTexture> Texture;
    uint64_t LastUse = 0;
};
}
