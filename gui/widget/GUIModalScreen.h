#pragma once

#include "gui/widget/IGUIElement.h"

namespace UI
{
// Lies over the whole screen below a modal window and keeps pointer and keys from what is behind, as long as something
// on it is visible. It closes with its last child.
class GUIModalScreen final : public IGUIElement
{
public:
    GUIElementType GetType() const override { return GUIElementType::ModalScreen; }

    // Something on it is visible.
    bool IsShown() const { return GetShown(); }

    // What lies on it comes when the player does not expect it: he ends the line that he is writing.
    void SetSparesLine(bool spares) { SparesLine = spares; }
    bool DoesSpareLine() const { return SparesLine; }

    // Hides what lies on it. The screen itself stays, for the next time that one of them is shown.
    void SetVisible(bool visible) override;
    IGUIElement* HitTest(GUIPoint point) override;
    void RemoveChild(IGUIElement& child) override;
    bool OnEscape() override;
    bool OnEnterKey() override;
    bool OnEvent(const GUIEvent& event) override;

private:
    IGUIElement* GetShown() const;
    bool TellShown(bool (IGUIElement::*onKey)());

    bool SparesLine = false;
};
}
