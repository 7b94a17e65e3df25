#pragma once

#include "gui/widget/IGUIElement.h"

namespace UI
{
// Its four frames lie one below the other in the texture, in the order of its states.
class GUIButton : public IGUIElement
{
public:
    enum class State : uint8_t
    {
        Normal = 1,
        Hovered,
        Pressed,
        Disabled
    };

    GUIElementType GetType() const override { return GUIElementType::Button; }

    State GetState() const { return Shown; }
    void SetState(State state); // a latched button stays pressed
    void SetHighlighted() { SetState(State::Hovered); }
    void SetNormal() { SetState(State::Normal); }
    void SetLatched(bool latched);
    bool IsLatched() const { return Latched; }
    void SetEnable(bool enable) override;

    bool OnEvent(const GUIEvent& event) override;

protected:
    void Render(const View& view) const override;

private:
    bool Press(bool& held, const GUIEvent& event);
    bool Drag(const GUIEvent& event);
    bool Release(bool& held, GUINotice notice, ScriptEvent script, const GUIEvent& event);
    void Drop(const GUIEvent& event);

    State Shown = State::Normal;
    bool LeftHeld = false, RightHeld = false;
    bool DragArmed = false, Dragging = false;
    bool Latched = false;
};
}
