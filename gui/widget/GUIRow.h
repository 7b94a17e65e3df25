#pragma once

#include "gui/widget/IGUIElement.h"

namespace UI
{
// Base of what can be clicked as a whole, whatever lies in it.
class GUIRow : public IGUIElement
{
public:
    bool OnEvent(const GUIEvent& event) override;

protected:
    bool IsHovered() const { return Hovered; }
    // The row may end in it.
    virtual void OnClicked(const GUIEvent& release) = 0;

private:
    bool OnRelease(const GUIEvent& event);

    bool Hovered = false;
};
}
