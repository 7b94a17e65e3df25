#pragma once

#include "gui/widget/GUIScrollBar.h"

namespace UI
{
// Base of what may be higher than its place: its scroll bar, which is there only then, moves everything else in it, and
// nothing is seen outside.
class GUIScrollArea : public IGUIElement
{
public:
    GUIScrollBar& GetScrollBar(); // made when it is first asked for
    // For an area in the place of another one.
    void TakeScrollBar(GUIScrollArea& other);
    void ScrollToTop() { ScrollBar->SetScrollPos(0); }
    void ScrollToBottom() { ScrollBar->SetScrollPos(1); }

    bool OnEvent(const GUIEvent& event) override;

protected:
    virtual float GetContentHeight() const = 0;
    bool ClipsChildren() const override { return true; }
    float GetScroll() const override;
    std::optional<float> GetChildShift(const IGUIElement& child, float scroll) const override;

    float GetHiddenHeight() const; // what the place is too low for
    // That height of the content comes to the top.
    void ScrollToHeight(float height);
    bool IsScrollBar(const IGUIElement& child) const { return &child == ScrollBar.Get(); }
    float GetRowWidth() const; // beside the scroll bar, when it is there

private:
    ElementRef<GUIScrollBar> ScrollBar;
};
}
