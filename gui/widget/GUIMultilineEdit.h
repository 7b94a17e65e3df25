#pragma once

#include "gui/widget/GUIEdit.h"

namespace UI
{
// As many lines as it is high.
class GUIMultilineEdit final : public GUIEditBase
{
public:
    GUIElementType GetType() const override { return GUIElementType::MultilineEditBox; }

    void SetText(std::u16string_view text) override;
    void Clear();
    void Paste();

    bool OnEvent(const GUIEvent& event) override;
    void Update() override;
    std::optional<GUIRect> GetTextInput() const override;

protected:
    void Render(const View& view) const override;
};
}
