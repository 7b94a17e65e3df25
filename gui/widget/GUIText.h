#pragma once

#include "gui/text/TextLayout.h"
#include "gui/widget/IGUIElement.h"

namespace UI
{
// A piece of a text that reacts to the pointer: one between two "&" that has all the keys in it.
struct TextSegment
{
    std::vector<std::u16string> Keys;
    ColorRecord Color;
};

// A text that stands still, or a picture. The pointer goes through it unless SetCanHover says otherwise.
class GUIText : public IGUIElement
{
public:
    GUIText() { CanHover = false; }

    GUIElementType GetType() const override { return GUIElementType::Text; }
    void Init(std::string_view texture, const GUIFont* font, const ColorRecord& color);

    void SetRect(const GUIRect& rect) override;
    void SetText(std::u16string_view text) override;
    void SetFont(const GUIFont* font) override;
    void SetTextAndFit(std::u16string_view text);
    void AppendLine(std::u16string_view text);
    void AppendColoredLine(std::u16string_view text, const ColorRecord& color); // the whole text takes the colour
    void RemoveFirstLine();
    void Clear();

    int32_t GetLineCount() const;
    int32_t LineAt(GUIPoint point) const; // on the screen; -1 for none
    int32_t GetTextHeight() const;
    void Auto() override;

    void AddSegment(TextSegment segment);
    TextSegment* GetSegment(size_t index); // null when there is none
    void ClearSegments();
    const TextSegment* GetHoveredSegment() const;
    const std::u16string& GetHoverText() const { return HoverText; } // with "&" around it
    GUIRect GetHoverRect() const;                                    // on the screen

    bool OnEvent(const GUIEvent& event) override;

protected:
    void Render(const View& view) const override;

private:
    std::vector<TextSegment> Segments;
    std::u16string HoverText;
};
}
