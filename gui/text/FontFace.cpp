/*
 * Reads a font through FreeType and gives widths and pictures of letters when they are first asked
 * for. Measure keeps a width in Advances; Draw renders a letter, adds the rim and gives it to
 * GlyphCache, and its place stays in a Block until ForgetGlyphs. Both go through Load, which fills
 * the one glyph slot of the face, so what it returns must be used before the next Load. After a
 * failed constructor Face is null and Load finds nothing.
 */
#include "gui/text/FontFace.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <algorithm>
#include <cmath>
#include <ft2build.h>
#include FT_FREETYPE_H

namespace UI
{
namespace
{
// How much of each texel a letter covers.
struct Coverage
{
    explicit Coverage(const FT_Bitmap& bitmap) : Width(bitmap.width), Height(bitmap.rows), Texels(Width * Height)
    {
        for (uint32_t y = 0; y < Height; ++y)
        {
            // Rows lie pitch bytes apart, which can be more than the width needs. The product is
            // signed because FreeType allows a negative pitch.
            const uint8_t* row = bitmap.buffer + ptrdiff_t(y) * bitmap.pitch;
            for (uint32_t x = 0; x < Width; ++x)
            {
                switch (bitmap.pixel_mode)
                {
                case FT_PIXEL_MODE_GRAY: Texels[y * Width + x] = row[x]; break;
                // One bit for a texel, the leftmost highest: x = 10 reads bit 5 of the row's byte
                // 1.
                case FT_PIXEL_MODE_MONO: Texels[y * Width + x] = row[x / 8] >> (7 - x % 8) & 1 ? 255 : 0; break;
                default: break;
                }
            }
        }
    }

    uint32_t Width, Height;
    std::vector<uint8_t> Texels;
};

// A white letter, and below it a black one that is wider by the radius on every side, unless that is 0. The result is
// larger by `border` texels on every side.
std::vector<GlyphTexel> DrawWithRim(const Coverage& letter, float radius, uint32_t border)
{
    const uint32_t width = letter.Width + 2 * border, height = letter.Height + 2 * border, reach = 2 * border + 1;
    std::vector<float> brush(radius > 0 ? reach * reach : 0);
    for (uint32_t i = 0; i < brush.size(); ++i)
    {
        float distance = std::hypot(float(i % reach) - float(border), float(i / reach) - float(border));
        // Fades over the last texel: with radius 1.5, distance 1 gives 1, distance 2 gives 0.5 and
        // the corner at 2.83 gives 0.
        brush[i] = std::clamp(radius + 1 - distance, 0.0f, 1.0f);
    }
    std::vector<GlyphTexel> texels(width * height);
    for (uint32_t i = 0; i < letter.Texels.size(); ++i)
    {
        for (uint32_t j = 0; letter.Texels[i] != 0 && j < brush.size(); ++j)
        {
            // The brush has its centre at (border, border), and the letter is shifted by as much,
            // so the brush's corner falls on the letter's own coordinates. The maximum keeps
            // overlapping strokes from adding up.
            uint8_t& alpha = texels[(i / letter.Width + j / reach) * width + i % letter.Width + j % reach].Alpha;
            alpha = std::max(alpha, uint8_t(float(letter.Texels[i]) * brush[j]));
        }
    }
    for (uint32_t i = 0; i < letter.Texels.size(); ++i)
    {
        GlyphTexel& texel = texels[(i / letter.Width + border) * width + i % letter.Width + border];
        const uint32_t covered = letter.Texels[i];
        // The letter lies over the rim: covered 128 over alpha 255 gives alpha 255 and light 128,
        // but without a rim alpha 128 and light 255. Light is divided by alpha, hence the test for
        // 0.
        const uint32_t alpha = covered + texel.Alpha * (255 - covered) / 255;
        texel = {uint8_t(alpha == 0 ? 0 : covered * 255 / alpha), uint8_t(alpha)};
    }
    return texels;
}

// Takes no room on its line.
bool IsMark(char16_t unit)
{
    return unit == u'\n' || unit == u'\r' || unit == u'&';
}

bool IsUnicode(const FT_FaceRec_& face)
{
    return face.charmap->encoding == FT_ENCODING_UNICODE;
}

// Fonts without a Unicode table number their letters by the code page.
FT_ULong ToLocalCode(char16_t unit)
{
    const std::string bytes = WideToAnsi({&unit, 1});
    return bytes.size() == 2 ? FT_ULong(uint8_t(bytes[0])) << 8 | uint8_t(bytes[1]) : unit;
}
}

FontFace::FontFace(FT_LibraryRec_* library, const std::string& path, float size) : Advances(0x10000, Unknown)
{
    if (!Open(library, path) || !SetSize(size))
    {
        LogSys("the font %s cannot be read in size %g", path.c_str(), double(size));
        FT_Done_Face(Face);
        Face = nullptr;
        return;
    }
    const FT_Size_Metrics& metrics = Face->size->metrics;
    auto toPixels = [&](FT_Short units, FT_Pos ofBitmaps)
    { return float(FT_IS_SCALABLE(Face) ? FT_MulFix(units, metrics.y_scale) : ofBitmaps) / 64; };
    Ascender = int32_t(toPixels(Face->ascender, metrics.ascender));
    Descender = int32_t(toPixels(Face->descender, metrics.descender));
    LineHeight = std::max(int32_t(toPixels(Face->height, metrics.height) + 1), 1);
}

FontFace::~FontFace()
{
    FT_Done_Face(Face);
}

bool FontFace::Open(FT_LibraryRec_* library, const std::string& path)
{
    const auto file = Files::Find(path);
    if (!file || FT_New_Face(library, file->c_str(), 0, &Face) != 0)
    {
        return false;
    }
    // FreeType selects a Unicode table by itself; otherwise the first with a known encoding is
    // taken. Without one the font counts as unreadable, so IsUnicode can rely on charmap.
    for (int i = 0; i < Face->num_charmaps && !Face->charmap; ++i)
    {
        if (Face->charmaps[i]->encoding != FT_ENCODING_NONE)
        {
            FT_Set_Charmap(Face, Face->charmaps[i]);
        }
    }
    return Face->charmap;
}

bool FontFace::SetSize(float size)
{
    constexpr float largest = 300; // points; a letter has to fit on its page
    // Written this way round, the test also turns down NaN.
    if (!(size > 0 && size <= largest))
    {
        return false;
    }
    constexpr uint32_t dotsPerInch = 96;
    const auto units = FT_F26Dot6(size * 64);
    if (FT_Set_Char_Size(Face, units, units, dotsPerInch, dotsPerInch) == 0)
    {
        return true;
    }
    // It has pictures in a few sizes in place of outlines.
    const std::span sizes(Face->available_sizes, size_t(std::max(Face->num_fixed_sizes, 0)));
    // Both sides are in 1/64 pixels: 12 points are 768 units, times 96 / 72 is 1024, or 16 pixels.
    auto nearest = std::ranges::min_element(
        sizes, {}, [&](const FT_Bitmap_Size& had) { return std::abs(had.y_ppem - units * FT_Pos(dotsPerInch) / 72); });
    return nearest != sizes.end() && FT_Select_Size(Face, int(nearest - sizes.begin())) == 0;
}

const FT_GlyphSlotRec_* FontFace::Load(char16_t unit, int32_t flags) const
{
    if (!Face || IsMark(unit))
    {
        return nullptr;
    }
    const FT_ULong code = IsUnicode(*Face) ? unit : ToLocalCode(unit);
    return FT_Load_Char(Face, code, flags) == 0 ? Face->glyph : nullptr;
}

int32_t FontFace::Measure(char16_t unit)
{
    const FT_GlyphSlotRec_* letter = Load(unit, FT_LOAD_DEFAULT);
    // Never below 0, since -1 means Unknown and would have the letter measured again each time.
    Advances[unit] = letter ? int16_t(std::clamp<FT_Pos>(letter->metrics.horiAdvance / 64, 0, INT16_MAX)) : 0;
    return Advances[unit];
}

const Glyph& FontFace::Draw(char16_t unit, uint32_t weight)
{
    std::unique_ptr<Block>& block = Blocks[weight][unit >> 8];
    if (!block)
    {
        block = std::make_unique<Block>();
    }
    // Set before drawing, so that a letter without a picture is not loaded again.
    block->IsKnown[unit & 0xFF] = true;
    Glyph& glyph = block->Glyphs[unit & 0xFF];
    const FT_GlyphSlotRec_* slot = unit == u'\t' ? nullptr : Load(unit, FT_LOAD_RENDER);
    if (!slot || slot->bitmap.width == 0 || slot->bitmap.rows == 0)
    {
        return glyph;
    }
    const Coverage letter(slot->bitmap);
    // Grows with the font: at 16 pixels weight 2 gives radius 1 and border 1, weight 3 gives 1.5
    // and 2.
    const float radius = float(weight * Face->size->metrics.y_ppem) / 32;
    const auto border = uint32_t(std::ceil(radius));
    glyph = GlyphCache::Instance().Add(DrawWithRim(letter, radius, border), letter.Width + 2 * border,
                                       letter.Height + 2 * border);
    // Centres the star between ascender and descender: 14, -4 and a height of 6 give top 8, so it
    // spans 8 to 2 around the middle 5.
    const int32_t top = unit == u'*' ? (Ascender + Descender + int32_t(letter.Height)) / 2 // for hidden passwords
                                     : slot->bitmap_top;
    glyph.Left = int16_t(slot->bitmap_left - int32_t(border));
    glyph.Top = int16_t(Ascender - top - int32_t(border));
    return glyph;
}
}
