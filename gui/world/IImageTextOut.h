#pragma once

#include "gui/draw/GUICanvas.h"
#include "gui/world/CharImageMap.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>

namespace UI
{
class GUITexture;
}

// Equal ones share an output.
struct ImageTextOutDesc
{
    std::string File;       // a character map of the language's image texts
    bool IsPicture = false; // or a picture, without characters
    uint32_t Layer = 0;     // 1 lies above the widgets, everything else below them
    bool Enabled = true;

    bool operator==(const ImageTextOutDesc&) const = default;
};

// How image texts and pictures stand: scaled, then turned clockwise around their position.
struct ImagePlace
{
    UI::GUIPoint Position;
    UI::GUIPoint Scale{1, 1};
    float Angle = 0;         // in radians
    UI::GUIPoint Pivot = {}; // what lies on the position, in texels
};

// Texts of characters that are pictures, and pieces of that picture, over the world and for one frame each.
class IImageTextOut
{
public:
    explicit IImageTextOut(const ImageTextOutDesc& desc);

    const ImageTextOutDesc& GetDesc() const { return Desc; }

    // Characters that are not in the map are left out, here and below.
    void DrawText(std::u16string_view text, UI::GUIPoint position, const ColorRecord& color, float scale = 1,
                  float angle = 0);
    void DrawImage(const UI::GUIRect& source, const ImagePlace& place, const ColorRecord& color);

    // Width and height in whole pixels.
    UI::GUIPoint MeasureText(std::u16string_view text, float scale = 1) const;

    // Colours and clip stay until they are set again. The colours multiply those of what follows, in the corners of
    // each piece, the upper ones first; white everywhere for none.
    void SetColors(const std::array<ColorRecord, 4>& colors) { Canvas.SetCornerColors(colors); }
    void SetClipRect(const std::optional<UI::GUIRect>& clip);

    // Ends the frame. Null without a device.
    void Flush(QZ3D::qzOverlayFlushQueue* queue);

private:
    ImageTextOutDesc Desc;
    CharImageMap Map;
    UI::GUITexture& Picture;
    UI::GUIRect Clip;
    UI::GUICanvas Canvas;
};
