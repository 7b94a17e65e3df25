#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIButton.h"
#include "gui/widget/GUIFrame.h"

namespace UI
{
// A box that asks: its first button and Enter give the first answer, all others and Escape the second.
class GUIMessageBox final : public IGUIElement
{
public:
    GUIElementType GetType() const override { return GUIElementType::MessageBox; }
    void InitFrame(const GUIFrame& frame, const GUIFont* font, const ColorRecord& color);

    int32_t GetPieceCount() const override { return Frame.GetPieceCount(); }
    // Null before InitFrame. They come without place and picture.
    GUIButton* GetOkButton() const { return FirstButton.Get(); }
    GUIButton* GetCancelButton() const { return SecondButton.Get(); }
    GUIButton* GetCloseButton() const { return ThirdButton.Get(); }
    void SetEnterAnswers(bool answers) { EnterAnswers = answers; }
    void SetEscapeAnswers(bool answers) { EscapeAnswers = answers; }

    bool OnEscape() override;
    bool OnEnterKey() override;
    bool OnEvent(const GUIEvent& event) override;

protected:
    void Render(const View& view) const override;

private:
    bool OnKey(bool answers, GUINotice answer);

    GUIFrame Frame;
    ElementRef<GUIButton> FirstButton, SecondButton, ThirdButton;
    bool EnterAnswers = true, EscapeAnswers = true;
};
}
