#pragma once

#include "gui/draw/GUICanvas.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace UI
{
class GUIFont;
class GUITexture;
}

class CImageUIElement;

struct ImageUIEvent
{
    enum class Kind : uint8_t
    {
        Pressed = 1,
        Released,
        Entered,
        Clicked,
        Left = 6
    };

    Kind What;
    CImageUIElement* Sender;
};

class IReceiver
{
public:
    // May remove the element.
    virtual void OnReceive(const ImageUIEvent& event) = 0;

protected:
    ~IReceiver() = default;
};

// A picture over the world and under the widgets, as large as its part of the texture, with a text in its middle. One
// that is too long ends in "…". ImageUIManager makes them.
class CImageUIElement
{
public:
    CImageUIElement(UI::GUITexture& texture, const UI::GUIRect& source, UI::GUIPoint position);
    CImageUIElement(const CImageUIElement&) = delete;
    CImageUIElement& operator=(const CImageUIElement&) = delete;
    virtual ~CImageUIElement() = default;

    UI::GUIRect GetRect() const { return Source.MovedTo(Position); }
    void SetPosition(UI::GUIPoint position) { Position = position; }
    bool IsVisible() const { return Visible; }
    void SetVisible(bool visible) { Visible = visible; }
    void SetSource(const UI::GUIRect& source) { Source = source; }
    void SetColor(const ColorRecord& color) { Color = color; }
    void SetAlpha(float alpha) { Color.Alpha = TextColor.Alpha = alpha; }

    void SetFont(const UI::GUIFont& font) { Font = &font; }
    void SetText(std::u16string_view text) { Text = text; }
    // How far each edge of the text's place lies from that of the picture; positive to the right and down.
    void SetTextOffset(const UI::GUIRect& offset) { TextOffset = offset; }
    void SetTextColor(const ColorRecord& color) { TextColor = color; }

    // Null for none. He is there as long as the element.
    void SetReceiver(IReceiver* receiver) { Receiver = receiver; }

    // The pointer goes through all but buttons.
    virtual bool TakesPointer() const { return false; }
    virtual void OnEvent(ImageUIEvent::Kind kind);

    // In each frame.
    virtual void Show(QZ3D::qzOverlayFlushQueue& queue);

private:
    UI::GUITexture& Texture;
    UI::GUIRect Source;
    UI::GUIPoint Position;
    bool Visible = true;
    ColorRecord Color, TextColor;
    std::u16string Text;
    UI::GUIRect TextOffset;
    const UI::GUIFont* Font = nullptr;
    IReceiver* Receiver = nullptr;

    UI::GUICanvas Canvas;
};
