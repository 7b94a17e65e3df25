#pragma once

#include "gui/widget/IGUIElement.h"

namespace UI
{
// What all fields have in common into which the player types: focus, caret, selection, filters and clipboard. '|' and
// '&' cannot be typed, and halves of surrogate pairs neither: fonts draw single units.
class GUIEditBase : public IGUIElement
{
public:
    void Init(std::string_view texture, const GUIFont* font, const ColorRecord& color);

    // Takes or gives up the focus.
    void SetEdit(bool edit);
    bool IsEditing() const { return HasFocus(); }

    void SetResponseMouse(bool respond) { ResponseMouse = respond; } // a click gives it the focus
    void SetKeepFocus(bool keep) { KeepFocus = keep; }               // also when the player presses somewhere else
    void SetPassword(bool password);
    void SetNumberOnly(bool numbers) { NumberOnly = numbers; }
    void SetMaxText(int32_t units) { MaxText = units; } // without colour codes; 0 takes nothing
    int32_t GetMaxText() const { return MaxText; }
    void SetClipboard(bool use) { Clipboard = use; }
    void SetRightAlign(bool right);

    // Unfiltered; the caret then stands behind it.
    void SetText(std::u16string_view text) override;
    void Clear() { SetText({}); }
    // The same for a part; -1 is the caret, and a position past the end the end.
    virtual void InsertText(std::u16string_view text, int32_t position = -1);

    void Copy(); // what is selected, but never a password
    void Paste();

    bool OnEvent(const GUIEvent& event) override;
    void Update() override;
    std::optional<GUIRect> GetTextInput() const override;

protected:
    void Render(const View& view) const override;

    virtual bool Accepts(char16_t unit) const;
    // How many units the caret passes at once.
    virtual uint32_t GetStep(uint32_t index) const;
    virtual void OnReplaced(uint32_t /*begin*/, uint32_t /*end*/, uint32_t /*newLength*/) {}
    // Where the line after this one begins; nothing for the last one.
    virtual std::optional<uint32_t> FindNextLine(uint32_t /*begin*/) const { return std::nullopt; }
    virtual bool FitsIn() const { return true; }
    virtual bool OnKey(const GUIEvent& event);

    bool IsCaretShown() const { return CaretShown; } // as it blinks
    // As if the player had typed it, over what is selected.
    void Type(std::u16string_view text);
    void Replace(uint32_t begin, uint32_t end, std::u16string_view text);
    int32_t GetWidth(uint32_t begin, uint32_t end) const;

private:
    struct Line
    {
        uint32_t Begin, End; // without the line feed
        bool IsWrapped;      // its end is the beginning of the next one
        GUIPoint Place;      // of its upper left corner
    };
    template <typename Call>
    void FindLine(const GUIRect& place, Call call) const;
    float GetLineHeight() const { return Font ? float(Font->GetLineHeight()) : 1; }
    GUIRect GetCaretRect(const GUIRect& place) const;
    uint32_t FindIndex(const GUIRect& place, GUIPoint point) const;
    uint32_t GetStepBefore(uint32_t index) const;
    std::pair<uint32_t, uint32_t> GetSelection() const { return std::minmax(Caret, Anchor); }

    bool OnFocus(const GUIEvent& event);
    bool OnMouse(const GUIEvent& event);
    void OnCharacter(char16_t character);
    void Erase(bool before);
    void TellChanged(std::initializer_list<ScriptEvent> events);
    uint32_t FindTarget(const GUIEvent& event) const;
    void MoveCaret(uint32_t index, bool select);
    void ScrollToCaret();
    void RenderRim(const View& view) const;
    void RenderSelection(const View& view, const Line& line) const;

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
