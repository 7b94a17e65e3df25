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
    bool Accepts(char16_t unit) const override;
    std::optional<uint32_t> FindNextLine(uint32_t begin) const override;
    bool FitsIn() const override;
    bool OnKey(const GUIEvent& event) override;
};
}
