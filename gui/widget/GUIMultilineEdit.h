/*
 * Lets a line feed through the character filter besides what the base accepts, and keeps the press
 * of the Enter key, unlike its character, from the base.
 */
#pragma once

#include "gui/widget/GUIEditBase.h"

namespace UI
{
// As many lines as it is high.
class GUIMultilineEdit final : public GUIEditBase
{
public:
    GUIElementType GetType() const override { return GUIElementType::MultilineEditBox; }

private:
    bool HasLines() const override { return true; }
    bool Accepts(char16_t unit) const override { return unit == u'\n' || GUIEditBase::Accepts(unit); }
    bool OnKey(const GUIEvent& event) override;
};
}
