#pragma once

#include "gui/draw/GUIRect.h"
#include "gui/text/FontFace.h"
#include "Lib_Base/Inc/Color.h"

#include <cstdint>
#include <string_view>

namespace UI
{
class GUICanvas;

// How letters look. Weight 1 to 3 is a black rim, ever wider; OutLine is another, half transparent one.
struct TextLook
{
    ColorRecord Colour;
    uint32_t Weight = 0;
    bool OutLine = false;
    ColorRecord OutLineColour{0, 0, 0, 0.5f}; // fades with the letters
};

// Letters of one file and size. It knows no markup and no lines: LayOutText does. All widths are whole pixels.
class GUIFont
{
public:
    explicit GUIFont(FontFace& face) : Face(face) {}

    // What a UTF-16 unit takes on its line. Nothing for '&' and what ends a line.
    int32_t GetAdvance(char16_t unit) const { return Face.GetAdvance(unit); }
    int32_t GetLineHeight() const { return Face.GetLineHeight(); } // at least 1

    // Draws from left to right; the point is the upper left corner of the line.
    void DrawLine(GUICanvas& canvas, std::u16string_view words, GUIPoint place, const TextLook& look,
                  const GUIRect& clip) const;

private:
    FontFace& Face;
};
}
