#pragma once

#include "gui/text/TextLayout.h"
#include "gui/widget/IGUIElement.h"

namespace UI
{
// What reacts to the pointer: a piece of a line, up to the next "&", that has all the keys in it. A key may begin and
// end with "&", for a whole piece.
struct TextSegment
{
    std::vector<std::u16string> Keys;
    ColorRecord Color; // under the pointer
};

// A text that stands still, or a picture. The pointer goes through it unless SetCanHover says otherwise. One that is
// Auto is as high as its lines and, when they are not wrapped, as wide.
class GUIText : public IGUIElement
{
public:
    GUIText() { CanHover = false; }

    GUIElementType GetType() const override { return GUIElementType::Text; }

    void SetText(std::u16string_view text) override;
    void SetTextAndFit(std::u16string_view text) { SetText(text); }
    void SetFont(const GUIFont* font) override;
    // Which marks it reads, and how its lines look. Change what is set already, since some marks belong to the widget.
    const TextRules& GetRules() const { return Rules; }
    void SetRules(const TextRules& rules);
    void AppendLine(std::u16string_view text);
    void AppendColoredLine(std::u16string_view text, const ColorRecord& color); // the whole text takes the colour
    void RemoveFirstLine();                                                     // up to a line feed
    void Clear() { SetText({}); }

    int32_t GetLineCount() const;         // 0 without a font
    int32_t LineAt(GUIPoint point) const; // on the screen; -1 for none
    int32_t GetTextHeight() const;
    bool IsCut() const; // with TextCutAtEdge
    void Auto() override;

    void AddSegment(const TextSegment& segment);
    TextSegment* GetSegment(size_t index); // null when there is none
    void ClearSegments();
    const TextSegment* GetHoveredSegment() const;
    std::u16string GetHoverText() const; // with "&" around it
    GUIRect GetHoverRect() const;        // on the screen

    bool OnEvent(const GUIEvent& event) override;

protected:
    void DrawWords(const View& view, const TextLook& look) const override;

    // Is made anew only when something in it has changed. Without a font there is nothing in it.
    const TextLayout& GetLayout() const;
    void Renew(int32_t hoveredPiece = -1);
    GUIRect GetRunPlace(const TextRun& run) const; // in the element
    // Nothing: as the text around it.
    virtual std::optional<ColorRecord> GetLinkColor(int32_t /*link*/) const { return std::nullopt; }

    TextRules Rules;

private:
    // Pieces are those of the layout.
    const TextSegment* FindSegment(int32_t piece) const; // null when it does not react
    int32_t FindPieceAt(GUIPoint point) const;           // one that reacts; -1 for none
    void HoverPiece(const GUIEvent& event, int32_t piece);

    std::vector<TextSegment> Segments;
    int32_t HoveredPiece = -1;
    bool IsPressed = false; // and the pointer has not left since

    // For which the layout was made.
    struct Source
    {
        const GUIFont* Font;
        int32_t Width;

        bool operator==(const Source&) const = default;
    };
    mutable std::optional<Source> LaidOut;
    mutable TextLayout Layout;
};
}
