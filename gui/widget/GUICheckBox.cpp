/*
 * Shows a box that is checked or not, and changes it when a press that took the focus is released,
 * even outside the box.
 */
#include "gui/widget/GUICheckBox.h"

#include "gui/widget/GUIManager.h"

namespace UI
{
void GUICheckBox::SetChecked(bool checked)
{
    if (checked != Checked)
    {
        Checked = checked;
        Changed();
    }
}

void GUICheckBox::Render(const View& view) const
{
    constexpr uint32_t disabled = 2;
    // Frame 0 is unchecked, 1 checked and 2 disabled, which hides whether it is checked.
    RenderImage(view, Enabled ? uint32_t(Checked) : disabled);
    RenderText(view, Enabled ? FontColor : DisabledColor);
}

bool GUICheckBox::OnEvent(const GUIEvent& event)
{
    if (!Enabled)
    {
        return Deliver(event);
    }
    if (event.Is(MouseAction::LeftDown))
    {
        GUIManager::Instance().Focus(*this); // the release comes here wherever the pointer is
        return true;
    }
    if (!event.Is(MouseAction::LeftUp))
    {
        return Deliver(event);
    }
    ElementRef self(*this);
    // Asked before KillFocus, which would make the answer false.
    const bool wasPressed = HasFocus();
    GUIManager::Instance().KillFocus(*this);
    if (wasPressed)
    {
        SetChecked(!Checked);
        Notify(GUINotice::Checked);
    }
    // A handler of the notice may have closed the box.
    if (self)
    {
        FireScriptEvent(ScriptEvent::Checked);
    }
    return true;
}
}
