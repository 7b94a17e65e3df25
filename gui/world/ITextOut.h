#pragma once

#include "gui/draw/GUICanvas.h"
#include "gui/text/TextLayout.h"

#include <array>
#include <optional>

// How texts over the world are drawn. Two that differ in nothing but Enabled share an output, which stays as the first
// one wanted it.
struct TextOutDesc
{
    const UI::GUIFont* Font = nullptr; // of GUIRenderManager
    std::optional<UI::GUIRect> Clip = {};
    uint32_t Layer = 0; // 1 lies above the widgets, everything else below them
    bool Enabled = true;

    bool operator==(const TextOutDesc& other) const
    {
        return Font == other.Font && Clip == other.Clip && Layer == other.Layer;
    }
};

// Texts over the world, for one frame each.
class ITextOut
{
public:
    explicit ITextOut(const TextOutDesc& desc);

    const TextOutDesc& GetDesc() const { return Desc; }

    // The format is that of widgets.
    void DrawText(std::u16string_view text, const UI::GUIRect& place, uint32_t format, bool isOutlined);
    UI::GUIPoint MeasureText(std::u16string_view text) const;          // width and height of its lines
    void FillRect(const UI::GUIRect& place, const ColorRecord& color); // below all texts of this output

    void SetRules(const UI::TextRules& rules) { Rules = rules; } // its texts have pictures, say
    // They stay until they are set again. A new colour brings back the usual outline, half transparent black.
    void SetColor(const ColorRecord& color);
    void SetColors(const std::array<ColorRecord, 4>& colors); // of each letter's corners, the upper ones first
    void SetOutlineColor(const ColorRecord& color) { Look.OutLineColour = color; }
    void SetClipRect(const std::optional<UI::GUIRect>& clip);

    // Ends the frame. Null without a device.
    void Flush(QZ3D::qzOverlayFlushQueue* queue);

private:
    void LayOut(std::u16string_view text, int32_t width) const;

    TextOutDesc Desc;
    UI::TextRules Rules;
    mutable UI::TextLayout Layout; // of the latest text
    UI::GUIRect Clip;
    UI::TextLook Look;
    UI::GUICanvas Canvas;
};
