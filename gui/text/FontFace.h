#pragma once

#include "gui/text/GlyphCache.h"

struct FT_FaceRec_;
struct FT_GlyphSlotRec_;

namespace UI
{
// The letters of a font file at one size. One that cannot be read has none, and all its widths are 0.
class FontFace
{
public:
    static constexpr uint32_t MaxWeight = 3;

    FontFace(FT_LibraryRec_* library, const std::string& path, float size);
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;
    ~FontFace();

    bool IsOpen() const { return Face; }
    int32_t GetLineHeight() const { return LineHeight; }
    int32_t GetAdvance(char16_t unit)
    {
        const int16_t advance = Advances[unit];
        return advance != Unknown ? advance : Measure(unit);
    }
    // The reference is good until the letters are forgotten.
    const Glyph& GetGlyph(char16_t unit, uint32_t weight)
    {
        const std::unique_ptr<Block>& block = Blocks[weight][unit >> 8];
        return block && block->IsKnown[unit & 0xFF] ? block->Glyphs[unit & 0xFF] : Draw(unit, weight);
    }
    void ForgetGlyphs() { Blocks = {}; }

private:
    static constexpr int16_t Unknown = -1;
    struct Block
    {
        std::array<Glyph, 256> Glyphs;
        std::array<bool, 256> IsKnown{};
    };

    bool Open(FT_LibraryRec_* library, const std::string& path);
    bool SetSize(float size);
    // Null when the font has no such letter and nothing in its place.
    const FT_GlyphSlotRec_* Load(char16_t unit, int32_t flags) const;
    int32_t Measure(char16_t unit);
    const Glyph& Draw(char16_t unit, uint32_t weight);

    FT_FaceRec_* Face = nullptr;
    int32_t LineHeight = 1, Ascender = 0, Descender = 0;
    std::vector<int16_t> Advances;
    std::array<std::array<std::unique_ptr<Block>, 256>, MaxWeight + 1> Blocks;
};
}
