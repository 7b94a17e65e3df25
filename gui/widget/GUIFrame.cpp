/*
 * Draws a frame as nine textured quads, all in one colour and cut to the same clip; without a
 * texture it draws nothing.
 */
#include "gui/widget/GUIFrame.h"

namespace UI
{
void GUIFrame::Render(GUICanvas& canvas, const GUIRect& place, const ColorRecord& color, const GUIRect& clip) const
{
    if (!Texture)
    {
        return;
    }
    const float corner = float(Corner), border = float(Border);
    // Width and height are those in the texture; a piece larger than them is stretched.
    auto add = [&](const GUIRect& piece, GUIPoint source, float width, float height)
    {
        GUIRect texels = GUIRect::FromEdges(source.X, source.Y, source.X + width, source.Y + height);
        canvas.AddQuad(*Texture, piece, texels, color, clip);
    };
    const GUIRect inner = place.WithoutRim(corner); // between the corners
    // Reaches in to the border, not the corner, so it also lies behind the corners and must be
    // drawn before them. For 100 by 50 with Corner 8 and Border 3 it covers 94 by 44, and the top
    // edge 84 by 3.
    add(place.WithoutRim(border), Body, 1, 1);
    add(GUIRect::FromEdges(inner.Left, place.Top, inner.Right, place.Top + border), Top, 1, border);
    add(GUIRect::FromEdges(inner.Left, place.Bottom - border, inner.Right, place.Bottom), Bottom, 1, border);
    add(GUIRect::FromEdges(place.Left, inner.Top, place.Left + border, inner.Bottom), Left, border, 1);
    add(GUIRect::FromEdges(place.Right - border, inner.Top, place.Right, inner.Bottom), Right, border, 1);
    add(GUIRect::FromEdges(place.Left, place.Top, inner.Left, inner.Top), TopLeft, corner, corner);
    add(GUIRect::FromEdges(inner.Right, place.Top, place.Right, inner.Top), TopRight, corner, corner);
    add(GUIRect::FromEdges(place.Left, inner.Bottom, inner.Left, place.Bottom), BottomLeft, corner, corner);
    add(GUIRect::FromEdges(inner.Right, inner.Bottom, place.Right, place.Bottom), BottomRight, corner, corner);
}
}
