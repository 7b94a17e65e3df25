/*
 * Packs the pictures of letters into pages of 512 by 512 texels and copies them to the device.
 * Faces place their letters through Add, which writes to a page's memory; Send, after the drawing,
 * passes on the pages that have changed. MakeRoom starts over when there are too many pages: it
 * moves them to LastPages, where glyphs already used in the frame can still point, and has the
 * faces forget their letters.
 */
#include "gui/text/GlyphCache.h"

#include "gui/draw/GUITexture.h"
#include "gui/text/FontFace.h"
#include "platform/Text.h"
#include "platform/Window.h"

#include <algorithm>
#include <cstring>
#include <ft2build.h>
#include <utility>
#include FT_FREETYPE_H

namespace UI
{
// Letters stand on shelves of their height, with a free texel behind and below each: turned letters show a little more
// than themselves.
class GlyphCache::Page
{
public:
    // False when there is no room.
    bool Add(std::span<const GlyphTexel> texels, uint32_t width, uint32_t height, Glyph& glyph)
    {
        Shelf* shelf = FindShelf(width + 1, height + 1);
        if (!shelf)
        {
            return false;
        }
        glyph = {&Texture, uint16_t(shelf->Used), uint16_t(shelf->Top), uint16_t(width), uint16_t(height)};
        shelf->Used += width + 1;
        for (uint32_t row = 0; row < height; ++row)
        {
            std::ranges::copy(texels.subspan(row * width, width), &Texels[(glyph.Y + row) * Size + glyph.X]);
        }
        IsSent = false;
        return true;
    }

    void Send()
    {
        // A page without a texture, or whose Lock gives null, stays unsent and is tried again by
        // the next Send.
        QZ3D::gfxTexture* texture = IsSent ? nullptr : Texture.GetEngineTexture();
        if (void* target = texture ? texture->Lock(0) : nullptr)
        {
            std::memcpy(target, Texels.data(), Texels.size() * sizeof(GlyphTexel));
            texture->Unlock(0);
            IsSent = true;
        }
    }

private:
    static constexpr uint32_t Size = 512;

    struct Shelf
    {
        uint32_t Top, Height, Used;
    };

    Shelf* FindShelf(uint32_t width, uint32_t height)
    {
        constexpr uint32_t step = 4; // few heights make full shelves
        // A height of 18 becomes 20, and shares its shelf with 17, 19 and 20.
        height = (height + step - 1) / step * step;
        auto shelf = std::ranges::find_if(Shelves, [&](const Shelf& shelf)
                                          { return shelf.Height == height && width <= Size - shelf.Used; });
        if (shelf != Shelves.end())
        {
            return &*shelf;
        }
        const uint32_t top = Shelves.empty() ? 0 : Shelves.back().Top + Shelves.back().Height;
        return width <= Size && height <= Size - top ? &Shelves.emplace_back(top, height, 0u) : nullptr;
    }

    GUITexture Texture{"", GUITexture::Kind::Glyphs, Size, Size};
    std::vector<GlyphTexel> Texels{Size * Size};
    std::vector<Shelf> Shelves;
    bool IsSent = false;
};

GlyphCache::GlyphCache()
{
    FT_Init_FreeType(&Library);
}

GlyphCache::~GlyphCache()
{
    // The faces go first: FT_Done_FreeType would free those still open, and their destructors
    // would free them again.
    Faces.clear();
    FT_Done_FreeType(Library);
}

FontFace& GlyphCache::GetFace(const std::string& path, float size)
{
    std::unique_ptr<FontFace>& face = Faces[{path, size}];
    if (!face)
    {
        face = std::make_unique<FontFace>(Library, path, size);
        if (!face->IsOpen() && Unreadable.insert(path).second)
        {
            GameWindow::ShowError(u"freetype error", u"create face error: " + Utf8ToWide(path));
        }
    }
    return *face;
}

Glyph GlyphCache::Add(std::span<const GlyphTexel> texels, uint32_t width, uint32_t height)
{
    Glyph glyph;
    // Only the last page is tried; gaps in earlier ones stay empty.
    if (Pages.empty() || !Pages.back()->Add(texels, width, height, glyph))
    {
        Pages.push_back(std::make_unique<Page>());
        Pages.back()->Add(texels, width, height, glyph); // what is larger than a page is not seen
    }
    return glyph;
}

void GlyphCache::Send()
{
    for (const std::unique_ptr<Page>& page : Pages)
    {
        page->Send();
    }
}

bool GlyphCache::MakeRoom()
{
    LastPages.clear();
    if (MostPages == 0)
    {
        constexpr size_t least = 16; // 8 MB
        // Set anew after each clearing: 5 pages in use allow 16, 10 pages allow 20.
        MostPages = std::max(least, 2 * Pages.size());
    }
    if (Pages.size() <= MostPages)
    {
        return false;
    }
    // Send no longer reaches pages in LastPages, so their new letters must go to the device now.
    Send();
    LastPages = std::exchange(Pages, {});
    MostPages = 0;
    // The faces' glyphs point into the old pages, which the next call destroys.
    for (const auto& [key, face] : Faces)
    {
        face->ForgetGlyphs();
    }
    return true;
}
}
