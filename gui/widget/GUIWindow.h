#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIButton.h"
#include "gui/widget/GUIFrame.h"

namespace UI
{
// A panel that the player can drag and close. Closing hides it; its class is told (GUINotice::Hidden).
class GUIWindow : public IGUIElement
{
public:
    GUIElementType GetType() const override { return GUIElementType::Window; }
    // With one picture, or with a frame.
    void Init(std::string_view texture, const GUIFont* font, const ColorRecord& color);
    void InitFrame(const GUIFrame& frame, const GUIFont* font, const ColorRecord& color);

    int32_t GetPieceCount() const override { return Frame.GetPieceCount(); }
    GUIButton* GetCloseButton() const { return CloseButton.Get(); } // null before Init
    void TakeCloseButton(GUIButton& button);                        // one in it, in place of its own
    void SetUseEsc(bool use) { UseEsc = use; }
    void SetDragByRightButton(bool byRight) { DragByRight = byRight; }

    void SetVisible(bool visible) override;
    bool OnEscape() override;
    bool OnEvent(const GUIEvent& event) override;

protected:
    void Render(const View& view) const override;

private:
    void AddCloseButton(std::string_view texture);
    bool OnMouse(const GUIEvent& event);

    GUIFrame Frame;
    ElementRef<GUIButton> CloseButton;
    bool UseEsc = false, DragByRight = false;
    bool Dragging = false;
    GUIPoint Anchor; // the pointer at the last step
};

// A window with a page of the web. Nobody makes such pages, so it is a window that tells when it is shown and hidden.
class GUIIEWindow final : public GUIWindow
{
public:
    GUIElementType GetType() const override { return GUIElementType::IEWindow; }
};
}
