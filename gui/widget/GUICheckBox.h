#pragma once

#include "gui/widget/IGUIElement.h"

namespace UI
{
// Its three frames lie one below the other in the texture: unchecked, checked, disabled.
class GUICheckBox final : public IGUIElement
{
public:
    GUIElementType GetType() const override { return GUIElementType::CheckBox; }

    bool IsChecked() const { return Checked; }
    void SetChecked(bool checked); // tells nobody

    bool OnEvent(const GUIEvent& event) override;

protected:
    void Render(const View& view) const override;

private:
    bool Checked = false;
};
}
