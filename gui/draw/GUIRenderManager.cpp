/*
 * Keeps textures and fonts in maps and makes them when they are first asked for. Entries stay
 * until the manager ends, so the references it returns hold that long. BeginFrame() advances the
 * frame counter, by which MakeRoom() tells pictures in use from those whose engine textures may
 * go.
 */
#include "gui/draw/GUIRenderManager.h"

#include "gui/text/GlyphCache.h"
#include "gui/text/GUIFont.h"

#include <algorithm>

namespace UI
{
namespace
{
constexpr uint64_t Budget = 100 << 20; // bytes

// Letter case counts only outside of ASCII.
std::string ToKey(std::string_view name)
{
    std::string key(name);
    std::ranges::transform(key, key.begin(), [](char c) { return 'A' <= c && c <= 'Z' ? char(c + ('a' - 'A')) : c; });
    return key;
}

uint64_t GetBytes(const QZ3D::gfxTexture& texture)
{
    // A picture of 256 by 256 texels counts as 32768 bytes in DXT1, 65536 in DXT3 or DXT5 and
    // 262144 in other formats.
    const uint64_t texels = uint64_t(texture.GetWidth()) * texture.GetHeight();
    switch (texture.GetFormat())
    {
    case QZ3D::gfxFormat::DXT1: return texels / 2;
    case QZ3D::gfxFormat::DXT3:
    case QZ3D::gfxFormat::DXT5: return texels;
    default: return texels * 4;
    }
}
}

GUIRenderManager::GUIRenderManager()
{
    GlyphCache::BeginAnew();
}

GUIRenderManager::~GUIRenderManager()
{
    // The fonts were made from faces of the glyph cache, so they go before it.
    Fonts.clear();
    GlyphCache::Destroy();
}

GUITexture& GUIRenderManager::FindTexture(std::string_view name, GUITexture::Kind kind, uint32_t width, uint32_t height)
{
    std::unique_ptr<GUITexture>& texture = Textures[ToKey(name)];
    // A name that is known already gives the texture made first, whatever kind and size are asked
    // for now.
    if (!texture)
    {
        texture = std::make_unique<GUITexture>(std::string(name), kind, width, height);
    }
    return *texture;
}

GUITexture& GUIRenderManager::LoadTexture(std::string_view path)
{
    return FindTexture(path, GUITexture::Kind::Picture, 0, 0);
}

GUITexture& GUIRenderManager::CreateTexture(std::string_view name, uint32_t width, uint32_t height)
{
    return FindTexture(name, GUITexture::Kind::Target, width, height);
}

GUITexture& GUIRenderManager::CreateTexture(std::string_view name, uint32_t width, std::vector<uint32_t> texels)
{
    std::unique_ptr<GUITexture>& texture = Textures[ToKey(name)];
    if (!texture)
    {
        texture = std::make_unique<GUITexture>(std::string(name), width, std::move(texels));
    }
    return *texture;
}

GUIFont& GUIRenderManager::CreateFont(std::string_view path, float size)
{
    std::unique_ptr<GUIFont>& font = Fonts[{ToKey(path), size}];
    if (!font)
    {
        font = std::make_unique<GUIFont>(GlyphCache::Instance().GetFace(std::string(path), size));
    }
    return *font;
}

bool GUIRenderManager::BeginFrame()
{
    ++Frame;
    return !GlyphCache::Instance().MakeRoom();
}

void GUIRenderManager::MakeRoom()
{
    uint64_t bytes = 0;
    std::vector<GUITexture*> loaded;
    for (const auto& [name, texture] : Textures)
    {
        // Render targets and pictures without an engine texture neither count nor go.
        if (texture->Type == GUITexture::Kind::Picture && texture->Texture)
        {
            bytes += GetBytes(*texture->Texture);
            loaded.push_back(texture.get());
        }
    }
    std::ranges::sort(loaded, {}, &GUITexture::LastUse);
    // Oldest first, so the first one that is too recent ends the loop for all after it. In frame
    // 10, pictures last used in frame 9 or 10 stay, even above the budget.
    for (GUITexture* texture : loaded)
    {
        // What the last frame has shown may still be on its way to the screen, and will be wanted again.
        if (bytes <= Budget || texture->LastUse + 1 >= Frame)
        {
            return;
        }
        bytes -= GetBytes(*texture->Texture);
        // Only the engine's texture goes; the GUITexture stays in the map for those who hold a
        // reference.
        texture->Texture = nullptr;
    }
}
}
