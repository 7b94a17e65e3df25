/*
 * Keeps the picture and the text of an element and draws them on a canvas. The setters store a
 * value and call Changed() only if it differs from the old one, so setting the same value again
 * costs no redraw. RenderImage and RenderText read that state, turn the canvas around a point of
 * the element and turn it back.
 */
#include "gui/widget/ElementLook.h"

#include "gui/draw/GUIRenderManager.h"
#include "gui/text/TextLayout.h"

#include <algorithm>

namespace UI
{
void ElementLook::SetTexture(GUITexture* texture)
{
    Set(Texture, texture);
}

void ElementLook::SetTexture(std::string_view path)
{
    SetTexture(path.empty() ? nullptr : &GUIRenderManager::Instance().LoadTexture(path));
}

void ElementLook::SetTexturePos(GUIPoint position)
{
    // With a vertex base the whole rectangle says what is shown, so a new corner alone is ignored.
    if (!VertexBase)
    {
        Set(TextureRect, TextureRect.MovedTo(position));
    }
}

void ElementLook::SetTextureRect(const GUIRect& rect)
{
    Set(TextureRect, rect);
}

GUIRect ElementLook::GetTextureRect() const
{
    if (VertexBase)
    {
        return TextureRect;
    }
    // Only the corner is taken from the rectangle: a corner at 10, 20 and an element of 30 by 40
    // give the edges 10, 20, 40 and 60.
    const GUIPoint size = GetDrawnSize();
    return GUIRect::FromEdges(TextureRect.Left, TextureRect.Top, TextureRect.Left + size.X, TextureRect.Top + size.Y);
}

void ElementLook::SetVertexBase(bool vertexBase)
{
    Set(VertexBase, vertexBase);
}

void ElementLook::SetImageColor(const ColorRecord& color)
{
    Set(ImageColor, color);
}

void ElementLook::SetImageRotation(float radians)
{
    Set(ImageTurn.Radians, radians);
}

void ElementLook::SetImageRotCenter(GUIPoint centre)
{
    Set(ImageTurn.Centre, centre);
}

void ElementLook::SetText(std::u16string_view text)
{
    // Compared by hand, since Set() wants both values to be of one type.
    if (text != Text)
    {
        Text = text;
        Changed();
    }
}

void ElementLook::SetFont(const GUIFont* font)
{
    Set(Font, font);
}

void ElementLook::SetFontColor(const ColorRecord& color)
{
    Set(FontColor, color);
}

void ElementLook::SetTextFormat(uint32_t format)
{
    Set(Format, format);
}

void ElementLook::SetTextWeight(uint32_t weight)
{
    // Weights end at 3, so 7 is kept as 3 and setting 9 after it changes nothing.
    Set(Weight, std::min(weight, 3u));
}

void ElementLook::SetOutLine(bool outLine)
{
    Set(OutLine, outLine);
}

void ElementLook::SetTextOffset(const GUIRect& offset)
{
    Set(TextOffset, offset);
}

void ElementLook::SetFontRotation(float radians)
{
    Set(FontTurn.Radians, radians);
}

void ElementLook::SetFontRotCenter(GUIPoint centre)
{
    Set(FontTurn.Centre, centre);
}

void ElementLook::RenderImage(const View& view, uint32_t frame) const
{
    if (!Texture)
    {
        return;
    }
    GUIRect source = GetTextureRect();
    // Frames lie one below the other: at a height of 20, frame 2 begins 40 lower.
    source = source.MovedBy({0, float(frame) * source.GetHeight()});
    view.Canvas.SetRotation(ImageTurn.Radians, view.Place.GetPosition() + ImageTurn.Centre);
    view.Canvas.AddQuad(*Texture, view.Place, source, ImageColor, view.Clip);
    // The rotation stays with the canvas and would turn whatever is drawn next.
    view.Canvas.SetRotation(0, {});
}

void ElementLook::RenderText(const View& view, const ColorRecord& color, float shift) const
{
    // DrawWords dereferences the font without a test of its own.
    if (!Font || Text.empty())
    {
        return;
    }
    TextLook look = GetTextLook();
    look.Colour = color;
    view.Canvas.SetRotation(FontTurn.Radians, view.Place.GetPosition() + FontTurn.Centre);
    DrawWords({view.Canvas, GetTextPlace(view.Place).MovedBy({shift, shift}), view.Clip}, look);
    view.Canvas.SetRotation(0, {});
}

void ElementLook::DrawWords(const View& view, const TextLook& look) const
{
    DrawText(view.Canvas, Text, *Font, view.Place, Format, look, view.Clip);
}

GUIRect ElementLook::GetTextPlace(const GUIRect& place) const
{
    return place.WithOffset(TextOffset);
}
}
