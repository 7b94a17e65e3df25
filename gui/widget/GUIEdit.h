#pragma once

#include "gui/widget/IGUIElement.h"

namespace UI
{
// What all fields have in common into which the player types: focus, caret, filters and clipboard. '|' and '&' cannot
// be typed, and halves of surrogate pairs neither: fonts draw single units.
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
    void SetMaxText(int32_t units) { MaxText = units; } // 0 takes nothing
    int32_t GetMaxText() const { return MaxText; }
    void SetClipboard(bool use) { Clipboard = use; }

protected:
    bool ResponseMouse = false, KeepFocus = false, Password = false, NumberOnly = false, Clipboard = false;
    int32_t MaxText = 0;
};

// One line.
class GUIEdit : public GUIEditBase
{
public:
    GUIElementType GetType() const override { return GUIElementType::EditBox; }

    void SetRightAlign(bool right);
    void SetText(std::u16string_view text) override;
    virtual void Clear();
    // Unfiltered; -1 is the caret.
    virtual void InsertText(std::u16string_view text, int32_t position = -1);
    void Copy();
    void Paste();

    bool OnEvent(const GUIEvent& event) override;
    void Update() override;
    std::optional<GUIRect> GetTextInput() const override;

protected:
    void Render(const View& view) const override;
};
}
