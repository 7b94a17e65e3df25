/*
 * Adds the time of the press to a button, so that Update can tell how long it has been held.
 */
#include "gui/widget/GUIButtonEx.h"

#include "platform/Clock.h"

namespace UI
{
void GUIButtonEx::Update()
{
    // With a delay of 2 it tells only after more than 2000 milliseconds, and only under the
    // pointer.
    if (PressTime != 0 && Hovered && Clock::Milliseconds() - PressTime > uint64_t(Delay) * 1000)
    {
        Notify(GUINotice::Held);
    }
}

bool GUIButtonEx::OnEvent(const GUIEvent& event)
{
    if (event.Is(GUINotice::Hovered) || event.Is(GUINotice::Left))
    {
        Hovered = event.Is(GUINotice::Hovered);
    }
    if (event.Is(MouseAction::LeftDown) && IsEnable())
    {
        PressTime = Clock::Milliseconds();
    }
    if (event.Is(MouseAction::LeftUp) || event.Is(GUINotice::FocusLost))
    {
        PressTime = 0;
    }
    return GUIButton::OnEvent(event);
}
}
