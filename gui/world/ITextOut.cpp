/*
 * Lays out each text anew, draws it into a canvas at once, and lets Flush show and empty that
 * canvas at the end of the frame. Measuring and drawing share one Layout, which holds just the
 * latest text, while colours, rules and clip carry over to the calls that follow.
 */
#include "gui/world/ITextOut.h"

#include "gui/draw/GUIRenderManager.h"

ITextOut::ITextOut(const TextOutDesc& desc) : Desc(desc)
{
    SetClipRect(desc.Clip);
}

void ITextOut::DrawText(std::u16string_view text, const UI::GUIRect& place, uint32_t format, bool isOutlined)
{
    Look.OutLine = isOutlined;
    // Without TextWrap the width passed on is 0, which asks for no wrapping.
    LayOut(text, format & UI::TextWrap ? int32_t(place.GetWidth()) : 0);
    UI::DrawLayout(Canvas, Layout, *Desc.Font, place, format, Look, Clip);
}

UI::GUIPoint ITextOut::MeasureText(std::u16string_view text) const
{
    LayOut(text, 0);
    return {float(Layout.GetWidth()), float(Layout.GetHeight())};
}

void ITextOut::LayOut(std::u16string_view text, int32_t width) const
{
    UI::LayOutText(text, Rules, *Desc.Font, width, Layout);
}

void ITextOut::FillRect(const UI::GUIRect& place, const ColorRecord& color)
{
    Canvas.FillRect(place, color, Clip);
}

void ITextOut::SetColor(const ColorRecord& color)
{
    // The whole look is reset, outline colour included, so SetOutlineColor has to come after
    // SetColor or SetColors.
    Look = {.Colour = color};
    Canvas.SetCornerColors({});
}

void ITextOut::SetColors(const std::array<ColorRecord, 4>& colors)
{
    Look = {};
    Canvas.SetCornerColors(colors);
}

void ITextOut::SetClipRect(const std::optional<UI::GUIRect>& clip)
{
    // Desc keeps its first clip, so TextOutFactory still finds this output by it, whatever clip is
    // in force now.
    Clip = clip.value_or(UI::GUIRect::Everywhere());
}

void ITextOut::Flush(QZ3D::qzOverlayFlushQueue* queue)
{
    if (queue && Desc.Enabled)
    {
        Canvas.Show({}, *queue);
    }
    Canvas.Clear();
}
