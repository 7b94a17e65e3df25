#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <utility>
#include <vector>

struct FT_LibraryRec_;

namespace UI
{
class FontFace;
class GUITexture;

// One letter as it lies on its page, in texels.
struct Glyph
{
    GUITexture* Page = nullptr; // null for one that shows nothing
    uint16_t X = 0, Y = 0, Width = 0, Height = 0;
    int16_t Left = 0, Top = 0; // from the pen, which moves along the upper edge of the line
};

// A brightness and an alpha, in the order of the texture.
struct GlyphTexel
{
    uint8_t Light, Alpha;
};

// All letters that are drawn, of widgets and over the world, on pages that every font shares.
class GlyphCache : public Singleton<GlyphCache>
{
public:
    GlyphCache();
    ~GlyphCache();

    // A font file at a size in points. One that cannot be read is told in a message box, once.
    FontFace& GetFace(const std::string& path, float size);

    // Finds a place for a picture whose rows follow each other; only its place on the page is filled in.
    Glyph Add(std::span<const GlyphTexel> texels, uint32_t width, uint32_t height);

    // When everything in a frame has been drawn: the device gets what is new.
    void Send();
    // Once in a frame. True when the pages were too many and all letters begin anew; what was drawn before is good for
    // this frame.
    bool MakeRoom();

private:
    class Page;

    std::map<std::pair<std::string, float>, std::unique_ptr<FontFace>> Faces;
    std::set<std::string> Unreadable; // the player has been told
    std::vector<std::unique_ptr<Page>> Pages, LastPages;
    size_t MostPages = 0; // 0 until the first frame has shown how many it needs
    FT_LibraryRec_* Library = nullptr;
};
}
