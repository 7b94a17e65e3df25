/*
 * Turns each known character into a quad cut from one picture and collects the quads in a canvas
 * until Flush hands them on and empties it. DrawText goes through DrawImage for each character,
 * and MeasureText walks the text with the same rounding. The clip outlasts the flush, the quads do
 * not.
 */
#include "gui/world/IImageTextOut.h"

#include "gui/draw/GUIRenderManager.h"

#include <algorithm>
#include <cmath>

using UI::GUIPoint;
using UI::GUIRect;

// Map has to be declared before Picture: members are initialised in the order of their
// declaration, and Picture may ask Map for its file.
IImageTextOut::IImageTextOut(const ImageTextOutDesc& desc)
    : Desc(desc), Map(desc.IsPicture ? CharImageMap() : CharImageMap(desc.File)),
      Picture(UI::GUIRenderManager::Instance().LoadTexture(desc.IsPicture ? desc.File : Map.GetPicture())),
      Clip(GUIRect::Everywhere())
{
}

void IImageTextOut::DrawText(std::u16string_view text, GUIPoint position, const ColorRecord& color, float scale,
                             float angle)
{
    position.X = std::trunc(position.X);
    for (char16_t character : text)
    {
        if (const GUIRect* source = Map.Find(character))
        {
            DrawImage(*source, {position, {scale, scale}, angle}, color);
            // The pen is cut to whole pixels after each character: from X 10, a width of 13 at
            // scale 1.5 leads to 29.5, thus 29, and the next one to 48.
            position.X = std::trunc(position.X + source->GetWidth() * scale);
        }
    }
}

void IImageTextOut::DrawImage(const GUIRect& source, const ImagePlace& place, const ColorRecord& color)
{
    // With position 100, pivot 8 and scale 2 the corner lies at 84, so the pivot stays on the
    // position at each scale.
    const GUIPoint corner = place.Position - GUIPoint{place.Pivot.X * place.Scale.X, place.Pivot.Y * place.Scale.Y};
    Canvas.SetRotation(place.Angle, place.Position);
    Canvas.AddQuad(Picture,
                   GUIRect::FromEdges(corner.X, corner.Y, corner.X + source.GetWidth() * place.Scale.X,
                                      corner.Y + source.GetHeight() * place.Scale.Y),
                   source, color, Clip);
    Canvas.SetRotation(0, {});
}

GUIPoint IImageTextOut::MeasureText(std::u16string_view text, float scale) const
{
    GUIPoint size;
    for (char16_t character : text)
    {
        if (const GUIRect* source = Map.Find(character))
        {
            size.X = std::trunc(size.X + source->GetWidth() * scale);
            size.Y = std::max(size.Y, std::trunc(source->GetHeight() * scale));
        }
    }
    return size;
}

void IImageTextOut::SetClipRect(const std::optional<GUIRect>& clip)
{
    Clip = clip.value_or(GUIRect::Everywhere());
}

void IImageTextOut::Flush(QZ3D::qzOverlayFlushQueue* queue)
{
    if (queue && Desc.Enabled)
    {
        Canvas.Show({}, *queue);
    }
    // Cleared even when nothing was shown, or the quads would pile up for a later frame.
    Canvas.Clear();
}
