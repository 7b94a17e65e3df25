#pragma once

#include "gui/draw/GUICanvas.h"
#include "gui/draw/GUIRect.h"
#include "gui/text/GUIFont.h"

#include <string>
#include <string_view>

namespace UI
{
class GUITexture;

// What an element shows of itself: a picture, and a text over it. What changes one of them calls Changed(), or the
// screen stays as it is.
class ElementLook
{
public:
    // The picture: a part of the texture as large as the element, or, with a vertex base, the texture rectangle in the
    // element's size.

    GUITexture* GetTexture() const { return Texture; }
    void SetTexture(GUITexture* texture);
    void SetTexture(std::string_view path); // empty for none
    void SetTexturePos(GUIPoint position);
    void SetTextureRect(const GUIRect& rect);
    GUIRect GetTextureRect() const; // what it shows
    void SetVertexBase(bool vertexBase);
    const ColorRecord& GetImageColor() const { return ImageColor; }
    void SetImageColor(const ColorRecord& color);
    // Clockwise around a point of the element.
    float GetImageRotation() const { return ImageTurn.Radians; }
    void SetImageRotation(float radians);
    void SetImageRotCenter(GUIPoint centre);

    // The text.

    const std::u16string& GetText() const { return Text; }
    bool IsTextEmpty() const { return Text.empty(); }
    virtual void SetText(std::u16string_view text);
    const GUIFont* GetFont() const { return Font; }
    virtual void SetFont(const GUIFont* font);
    const ColorRecord& GetFontColor() const { return FontColor; }
    void SetFontColor(const ColorRecord& color);
    uint32_t GetTextFormat() const { return Format; } // TextFormat
    void SetTextFormat(uint32_t format);
    void SetTextWeight(uint32_t weight);
    void SetOutLine(bool outLine);
    // Is added to the four edges.
    void SetTextOffset(const GUIRect& offset);
    float GetFontRotation() const { return FontTurn.Radians; }
    void SetFontRotation(float radians);
    void SetFontRotCenter(GUIPoint centre);

protected:
    ElementLook() = default;
    ~ElementLook() = default;

    virtual void Changed() = 0;
    // Of the element, before anybody has stretched it.
    virtual GUIPoint GetDrawnSize() const = 0;

    // For whatever is drawn differently afterwards.
    template <typename Value>
    void Set(Value& member, const Value& value)
    {
        if (!(member == value))
        {
            member = value;
            Changed();
        }
    }

    // Where and how far an element is drawn, counted from its window's corner.
    struct View
    {
        GUICanvas& Canvas;
        GUIRect Place, Clip;
    };
    // The frame below the first one, for states.
    void RenderImage(const View& view, uint32_t frame = 0) const;
    void RenderText(const View& view, const ColorRecord& color, float shift = 0) const;
    static constexpr ColorRecord DisabledColor = ColorRecord::FromBytes(128, 128, 128); // of its text
    // For elements that keep their text laid out.
    virtual void DrawWords(const View& view, const TextLook& look) const;
    GUIRect GetTextPlace(const GUIRect& place) const;
    TextLook GetTextLook() const { return {FontColor, Weight, OutLine}; }

    std::u16string Text;
    const GUIFont* Font = nullptr;
    ColorRecord FontColor, ImageColor;
    GUIRect TextOffset;
    uint32_t Format = 0, Weight = 0;
    bool OutLine = false;

private:
    struct Turn
    {
        float Radians = 0;
        GUIPoint Centre;
    };

    GUITexture* Texture = nullptr;
    GUIRect TextureRect; // without a vertex base, only its corner counts
    bool VertexBase = false;
    Turn ImageTurn, FontTurn;
};
}
