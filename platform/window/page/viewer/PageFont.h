#pragma once

#include "platform/window/page/viewer/PageCanvas.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

// The letters of a file in one size, which remembers them and the widths of words.
class PageFont
{
public:
    PageFont(FT_Face face, int size, bool isBold);

    int GetWidth(std::string_view text);
    // `top` is that of the line.
    void Draw(PageCanvas& canvas, std::string_view text, int left, int top, litehtml::web_color color);

    int GetAscent() const { return Ascent; }
    int GetDescent() const { return Descent; }

private:
    struct Letter
    {
        int Advance = 0, Left = 0, Top = 0, Width = 0, Height = 0;
        std::vector<uint8_t> Covered;
    };
    const Letter& GetLetter(char32_t character);

    FT_Face Face;
    int Size;
    bool IsBold;
    int Ascent, Descent;
    std::unordered_map<char32_t, Letter> Letters;
    std::unordered_map<std::string, int> Widths;
};
