/*
 * Draws one line as textured quads, one for each letter that has a picture, while a pen moves on
 * by the advances. An outline is the same line drawn four times before, shifted by a pixel to each
 * side, so that the letters cover its middle.
 */
#include "gui/text/GUIFont.h"

#include "gui/draw/GUICanvas.h"

#include <algorithm>

namespace UI
{
void GUIFont::DrawLine(GUICanvas& canvas, std::u16string_view words, GUIPoint place, const TextLook& look,
                       const GUIRect& clip) const
{
    // Advances and glyph offsets are whole pixels, so from a whole start the letters stay on whole
    // pixels.
    const GUIPoint start = Floor(place);
    auto draw = [&](GUIPoint shift, const ColorRecord& colour)
    {
        GUIPoint pen = start + shift;
        for (char16_t unit : words)
        {
            const Glyph& glyph = Face.GetGlyph(unit, std::min(look.Weight, FontFace::MaxWeight));
            if (glyph.Page)
            {
                const GUIRect source =
                    GUIRect::FromEdges(glyph.X, glyph.Y, glyph.X + glyph.Width, glyph.Y + glyph.Height);
                canvas.AddQuad(*glyph.Page, source.MovedTo(pen + GUIPoint{float(glyph.Left), float(glyph.Top)}), source,
                               colour, clip);
            }
            pen.X += float(Face.GetAdvance(unit));
        }
    };
    if (look.OutLine)
    {
        ColorRecord colour = look.OutLineColour;
        colour.Alpha *= look.Colour.Alpha;
        for (GUIPoint shift : {GUIPoint{-1, 0}, GUIPoint{0, -1}, GUIPoint{1, 0}, GUIPoint{0, 1}})
        {
            draw(shift, colour);
        }
    }
    draw({}, look.Colour);
}
}
