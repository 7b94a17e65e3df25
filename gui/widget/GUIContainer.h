#pragma once

#include "gui/widget/GUIScrollArea.h"

namespace UI
{
// A panel whose content scrolls. Auto() lets its children flow: beside the one before when they stand to the right of
// it, else below its row.
class GUIContainer final : public GUIScrollArea
{
public:
    GUIContainer() { CanHover = false; }

    GUIElementType GetType() const override { return GUIElementType::Container; }
    void Auto() override;

private:
    float GetContentHeight() const override;
};
}
