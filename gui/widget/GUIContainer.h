#pragma once

#include "gui/widget/GUIScrollBar.h"

namespace UI
{
// A panel whose content scrolls. In auto mode, children that are auto themselves flow: side by side while they fit beside
// each other, else below.
class GUIContainer final : public IGUIElement
{
public:
    GUIContainer() { CanHover = false; }

    GUIElementType GetType() const override { return GUIElementType::Container; }
    void Init(std::string_view texture);

    GUIScrollBar& GetScrollBar(); // made when it is first asked for
    void ScrollToTop();
    void ScrollToBottom();
    void Auto() override;

    void RemoveChild(IGUIElement& child) override;
    bool OnEvent(const GUIEvent& event) override;

protected:
    bool ClipsChildren() const override { return true; }
    std::optional<GUIPoint> GetChildShift(const IGUIElement& child) const override;

private:
    float GetContentHeight() const;

    GUIScrollBar* ScrollBar = nullptr;
};
}
