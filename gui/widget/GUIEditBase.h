#pragma once

#include "gui/text/TextLayout.h"
#include "gui/widget/IGUIElement.h"

namespace UI
{
// What all fields have in common into which the player types: focus, caret, selection, filters and clipboard. '|' and
// '&' cannot be typed, and halves of surrogate pairs neither: fonts draw single units.
class GUIEditBase : public IGUIElement
{
public:
    // Takes or gives up the focus.
    void SetEdit(bool edit);
    bool IsEditing() const { return HasFocus(); }

    void SetResponseMouse(bool respond) { ResponseMouse = respond; } // a click gives it the focus
    void SetKeepFocus(bool keep) { KeepFocus = keep; }               // also when the player presses somewhere else
    void SetPassword(bool password);
    bool IsPassword() const { return Password; }
    void SetNumberOnly(bool numbers) { NumberOnly = numbers; }
    void SetMaxText(int32_t units) { MaxText = units; } // without colour codes; 0 takes nothing
    int32_t GetMaxText() const { return MaxText; }
    void SetClipboard(bool use) { Clipboard = use; }
    void SetRightAlign(bool right);

    // Unfiltered; the caret stands behind a new text.
    void SetText(std::u16string_view text) override;
    void Clear() { SetText({}); }
    // The same for a part; -1 is the caret, and a position past the end the end.
    virtual void InsertText(std::u16string_view text, int32_t position = -1);

    void Copy(); // what is selected, but never a password
    void Cut();
    void Paste();
    void SelectAll();

    bool OnEvent(const GUIEvent& event) override;
    void Update() override;
    std::optional<GUIRect> GetTextInput() const override;

protected:
    void Render(const View& view) const override;

    virtual bool HasLines() const { return false; }
    virtual bool Accepts(char16_t unit) const;
    // How many units the caret passes at once, from there on.
    virtual uint32_t GetStep(uint32_t index) const;
    virtual void OnReplaced(uint32_t /*begin*/, uint32_t /*end*/, uint32_t /*newLength*/) {}
    virtual bool OnKey(const GUIEvent& event);

    void Replace(uint32_t begin, uint32_t end, std::u16string_view text);
    bool IsCaretShown() const { return HasFocus() && CaretShown; } // as it blinks

private:
    // How the text stands in the field.
    struct Look
    {
        const TextLayout& Layout; // good until the next call
        GUIRect Place;
        uint32_t Format;
    };
    Look LayOut(const GUIRect& field) const; // needs the font
    float GetLeft(const Look& look, const TextRun& run, uint32_t index) const;
    GUIRect GetCaretRect(const Look& look) const;
    GUIRect GetCaretRect(const GUIRect& field) const { return Font ? GetCaretRect(LayOut(field)) : GUIRect(); }
    // The place for the caret that is nearest to the point, and the last one up to an index.
    uint32_t FindIndex(const GUIRect& field, GUIPoint point) const;
    uint32_t FindStop(uint32_t index) const;
    uint32_t FindStopBefore(uint32_t index) const { return index == 0 ? 0 : FindStop(index - 1); }
    std::pair<uint32_t, uint32_t> GetSelection() const { return std::minmax(Caret, Anchor); }

    bool OnFocus(const GUIEvent& event);
    bool OnMouse(const GUIEvent& event);
    GUIEditBase* FindNeighbour(bool before) const;
    bool OnTab(const GUIEvent& event);
    void OnCharacter(char16_t character);
    void Type(std::u16string_view text);
    bool IsTooHigh() const;
    void Erase(bool before);
    void TellChanged(std::initializer_list<ScriptEvent> events);
    std::optional<uint32_t> FindTarget(const GUIEvent& event) const;
    void MoveCaret(uint32_t index, bool select);
    void ScrollToCaret();
    void RenderRim(const View& view) const;
    void RenderSelection(const View& view, const Look& look) const;

    bool ResponseMouse = false, KeepFocus = false, Password = false, NumberOnly = false, Clipboard = false;
    bool RightAlign = false;
    int32_t MaxText = 0;

    uint32_t Caret = 0, Anchor = 0; // what lies between them is selected
    float Scrolled = 0;             // to the left
    bool Selecting = false;         // by the mouse
    bool CaretShown = true;
    uint64_t BlinkStart = 0;
};
}
