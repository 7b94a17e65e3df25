#pragma once

#include "engine/gfx/gfxTexture.h"

#include <memory>
#include <string>
#include <vector>

namespace UI
{
// A picture that widgets show parts of. GUIRenderManager and GlyphCache own them all, and a picture stays as long as
// the manager does.
class GUITexture
{
public:
    enum class Kind : uint8_t
    {
        Picture, // a file
        Glyphs,  // a page of letters
        Target,  // something else draws into it
        Texels   // made by the code
    };

    // A file has the size that stands in it.
    GUITexture(std::string name, Kind kind, uint32_t width = 0, uint32_t height = 0)
        : Name(std::move(name)), Type(kind), Width(width), Height(height)
    {
    }
    // Of texels as D3DCOLOR has them, in whole rows.
    GUITexture(std::string name, uint32_t width, std::vector<uint32_t> texels)
        : Name(std::move(name)), Type(Kind::Texels), Width(width), Height(uint32_t(texels.size()) / width),
          Texels(std::move(texels))
    {
    }

    const std::string& GetName() const { return Name; }
    Kind GetKind() const { return Type; }

    // 0 for one that cannot be loaded. The first question loads a file.
    uint32_t GetWidth() { return KnowsSize() ? Width : 0; }
    uint32_t GetHeight() { return KnowsSize() ? Height : 0; }

    // For the frame that is being drawn. Null without a device, or for a broken file. Loads again what had to make
    // room.
    QZ3D::gfxTexture* GetEngineTexture();

private:
    friend class GUIRenderManager;

    bool KnowsSize() { return Width != 0 || GetEngineTexture(); }
    std::unique_ptr<QZ3D::gfxTexture> Make() const;

    std::string Name;
    Kind Type;
    bool IsBroken = false; // not tried again
    uint32_t Width, Height;
    std::vector<uint32_t> Texels;
    std::unique_ptr<QZ3D::gfxTexture> Texture;
    uint64_t LastUse = 0; // the frame
};
}
