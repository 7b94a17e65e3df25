/*
 * Turns mouse events and notices into the states of a button, its clicks and its drags. A press
 * takes the focus, so that the release arrives here wherever the pointer is; Release then decides
 * by the pointer's place between a click and a drop. Losing the focus clears whatever was begun.
 * Handlers may close the button, so Drag and Release hold an ElementRef to it and ask that before
 * they go on.
 */
#include "gui/widget/GUIButton.h"

#include "gui/widget/GUIManager.h"

namespace UI
{
void GUIButton::SetState(State state)
{
    // While latched, only Pressed gets through, so hovering or a lost focus does not release the
    // button.
    if (state != Shown && (!Latched || state == State::Pressed))
    {
        Shown = state;
        Changed();
    }
}

void GUIButton::SetLatched(bool latched)
{
    if (Enabled && latched != Latched)
    {
        // The latch is opened first, or SetState would refuse Normal when the button is let go.
        Latched = false;
        SetState(latched ? State::Pressed : State::Normal);
        Latched = latched;
    }
}

void GUIButton::SetEnable(bool enable)
{
    if (enable != Enabled)
    {
        IGUIElement::SetEnable(enable);
        SetState(enable ? State::Normal : State::Disabled);
    }
}

void GUIButton::Render(const View& view) const
{
    // States count from 1 and frames from 0: Pressed is 3 and shows frame 2.
    RenderImage(view, uint32_t(Shown) - 1);
    RenderText(view, Shown == State::Disabled ? DisabledColor : FontColor, Shown == State::Pressed ? 1 : 0);
}

bool GUIButton::OnEvent(const GUIEvent& event)
{
    if (!Enabled)
    {
        return Deliver(event);
    }
    if (event.Is(GUINotice::FocusLost)) // whatever was begun is off
    {
        LeftHeld = RightHeld = DragArmed = Dragging = false;
        SetState(State::Normal);
    }
    if (event.Is(GUINotice::Hovered) || event.Is(GUINotice::Left))
    {
        SetState(event.Is(GUINotice::Hovered) ? State::Hovered : State::Normal);
    }
    if (event.Kind != GUIEventKind::Mouse)
    {
        return Deliver(event);
    }
    switch (event.Mouse)
    {
    case MouseAction::LeftDown: return Press(LeftHeld, event);
    case MouseAction::RightDown: return Press(RightHeld, event);
    case MouseAction::Moved: return Drag(event);
    case MouseAction::LeftUp: return Release(LeftHeld, GUINotice::Clicked, ScriptEvent::Click, event);
    case MouseAction::RightUp: return Release(RightHeld, GUINotice::RightClicked, ScriptEvent::RightClick, event);
    default: return Deliver(event);
    }
}

bool GUIButton::Press(bool& held, const GUIEvent& event)
{
    // A press elsewhere while this button has the focus gives it up, and false leaves the press to
    // others.
    if (HasFocus() && !GetRect().Contains(event.GetPoint()))
    {
        GUIManager::Instance().KillFocus();
        return false;
    }
    GUIManager::Instance().Focus(*this); // the release comes here wherever the pointer is
    // Stays false if the focus was not given, and the release then counts for nothing.
    held = HasFocus();
    DragArmed = LeftHeld;
    SetState(State::Pressed);
    return true;
}

bool GUIButton::Drag(const GUIEvent& event)
{
    ElementRef self(*this);
    if (DragArmed && !GetRect().Contains(event.GetPoint()))
    {
        // Disarmed at the first move outside, so one press starts at most one drag.
        DragArmed = false;
        Dragging = true;
        Notify(GUINotice::DragStarted, event);
    }
    return self ? Deliver(event) : true;
}

bool GUIButton::Release(bool& held, GUINotice notice, ScriptEvent script, const GUIEvent& event)
{
    ElementRef self(*this);
    // Read before KillFocus, because the FocusLost notice clears these flags in OnEvent.
    const bool wasHeld = held, wasDragging = Dragging;
    const bool isOutside = HasFocus() && !GetRect().Contains(event.GetPoint());
    GUIManager::Instance().KillFocus(*this);
    if (!self || !wasHeld)
    {
        return true;
    }
    SetState(isOutside ? State::Normal : State::Hovered);
    if (isOutside)
    {
        if (wasDragging)
        {
            Drop(event);
        }
        return self ? Deliver(event) : true;
    }
    if (notice == GUINotice::Clicked)
    {
        FireScriptEvent(ScriptEvent::Sound);
    }
    // The sound's script may have closed the button already.
    bool answer = !self || Notify(notice, event);
    if (!self)
    {
        return true;
    }
    FireScriptEvent(script);
    return answer;
}

void GUIButton::Drop(const GUIEvent& event)
{
    GUIEvent drop = event;
    drop.Kind = GUIEventKind::Notice;
    drop.Notice = GUINotice::Dropped;
    // The drop names the widget under the pointer and keeps the place of the release.
    drop.Element = GUIManager::Instance().HitTest(event.GetPoint());
    Deliver(drop);
}
}
