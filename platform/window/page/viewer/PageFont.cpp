/*
 * Renders letters with FreeType when they are first needed and keeps them as rows of coverage.
 * GetWidth() and Draw() both step by the same rounded Advance, so a text is drawn exactly as wide
 * as it was measured. The face is shared by fonts of other sizes, which is why the size is set
 * again before a letter is loaded.
 */
#include "platform/window/page/viewer/PageFont.h"

#include "platform/Text.h"

#include FT_OUTLINE_H

#include <algorithm>

namespace
{
constexpr size_t MostRemembered = 20'000; // who writes new words all the time takes no more memory

int ToPixels(FT_Pos length)
{
    // FreeType counts in 64ths of a pixel; adding 32 rounds to the nearest, so 95 gives 1 and 96
    // gives 2.
    return int((length + 32) >> 6);
}
}

PageFont::PageFont(FT_Face face, int size, bool isBold) : Face(face), Size(std::clamp(size, 1, 100)), IsBold(isBold)
{
    FT_Set_Pixel_Sizes(Face, 0, FT_UInt(Size));
    Ascent = ToPixels(Face->size->metrics.ascender);
    // FreeType's descender is negative below the baseline; Descent is kept as a positive distance.
    Descent = ToPixels(-Face->size->metrics.descender);
}

const PageFont::Letter& PageFont::GetLetter(char32_t character)
{
    if (const auto known = Letters.find(character); known != Letters.end())
    {
        return known->second;
    }
    if (Letters.size() >= MostRemembered)
    {
        // This ends the life of all letters handed out before, so a caller must be done with one
        // before it asks for the next.
        Letters.clear();
    }
    // The empty entry comes first: a letter that can't be loaded stays in it, without size or
    // advance, and isn't tried again.
    Letter& letter = Letters[character];
    FT_Set_Pixel_Sizes(Face, 0, FT_UInt(Size));
    if (FT_Load_Char(Face, character, FT_LOAD_TARGET_LIGHT) != 0)
    {
        return letter;
    }
    if (IsBold && Face->glyph->format == FT_GLYPH_FORMAT_OUTLINE)
    {
        // Three quarters of a pixel. It has to happen before rendering, while the glyph is still
        // an outline.
        FT_Outline_Embolden(&Face->glyph->outline, 48);
    }
    FT_Render_Glyph(Face->glyph, FT_RENDER_MODE_NORMAL);
    const FT_Bitmap& bitmap = Face->glyph->bitmap;
    letter = {ToPixels(Face->glyph->advance.x),
              Face->glyph->bitmap_left,
              Face->glyph->bitmap_top,
              int(bitmap.width),
              int(bitmap.rows),
              {}};
    for (int row = 0; bitmap.pixel_mode == FT_PIXEL_MODE_GRAY && row < letter.Height; ++row)
    {
        const uint8_t* pixels = bitmap.buffer + row * bitmap.pitch;
        // Copied without the padding of FreeType's rows, so Draw() can give the width as the
        // pitch.
        letter.Covered.insert(letter.Covered.end(), pixels, pixels + letter.Width);
    }
    // With no rows copied, as for a space, the height becomes 0 and Blend() reads nothing.
    letter.Height = letter.Covered.empty() ? 0 : letter.Height;
    return letter;
}

int PageFont::GetWidth(std::string_view text)
{
    if (Widths.size() >= MostRemembered)
    {
        Widths.clear();
    }
    const auto [word, isNew] = Widths.try_emplace(std::string(text), 0);
    while (isNew && !text.empty())
    {
        // Only Letters may change in here, so the iterator into Widths stays valid.
        word->second += GetLetter(TakeUtf8(text)).Advance;
    }
    return word->second;
}

void PageFont::Draw(PageCanvas& canvas, std::string_view text, int left, int top, litehtml::web_color color)
{
    while (!text.empty())
    {
        const Letter& letter = GetLetter(TakeUtf8(text));
        canvas.Blend(left + letter.Left, top + Ascent - letter.Top, letter.Width, letter.Height, letter.Covered.data(),
                     letter.Width, color);
        left += letter.Advance;
    }
}
