/*
 * Draws a picture with an optional text over the world, building its canvas anew at each Show, and
 * passes pointer events to its receiver.
 */
#include "gui/world/CImageUIElement.h"

#include "gui/draw/GUITexture.h"
#include "gui/text/TextLayout.h"

using UI::GUIRect;

CImageUIElement::CImageUIElement(UI::GUITexture& texture, const GUIRect& source, UI::GUIPoint position)
    : Texture(texture), Source(source), Position(position)
{
}

void CImageUIElement::OnEvent(ImageUIEvent::Kind kind)
{
    if (Receiver)
    {
        Receiver->OnReceive({kind, this});
    }
}

void CImageUIElement::Show(QZ3D::qzOverlayFlushQueue& queue)
{
    if (!Visible)
    {
        return;
    }
    Canvas.Clear();
    // Drawn from the origin, as Position is given to the canvas only when it is shown.
    const GUIRect place = Source.MovedTo({});
    Canvas.AddQuad(Texture, place, Source, Color, GUIRect::Everywhere());
    if (Font)
    {
        UI::DrawText(Canvas, Text, *Font, place.WithOffset(TextOffset),
                     UI::TextCentre | UI::TextMiddle | UI::TextCutAtEdge, {TextColor}, GUIRect::Everywhere());
    }
    Canvas.Show(Position, queue);
}
