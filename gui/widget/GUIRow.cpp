/*
 * Makes a click of a press and a release: the press takes the focus, and the release counts if the
 * row still has it and the pointer is over the row.
 */
#include "gui/widget/GUIRow.h"

#include "gui/widget/GUIManager.h"

namespace UI
{
bool GUIRow::OnEvent(const GUIEvent& event)
{
    if (event.Is(GUINotice::Hovered) || event.Is(GUINotice::Left)) // of something in the row, too
    {
        Hovered = event.Is(GUINotice::Hovered);
        Changed();
    }
    if (event.Is(MouseAction::LeftDown))
    {
        GUIManager::Instance().Focus(*this);
        return true;
    }
    return event.Is(MouseAction::LeftUp) ? OnRelease(event) : Deliver(event);
}

bool GUIRow::OnRelease(const GUIEvent& event)
{
    ElementRef self(*this);
    // Asked before KillFocus, which takes away the very focus that is tested.
    bool isClick = HasFocus() && GetRect().Contains(event.GetPoint());
    GUIManager::Instance().KillFocus(*this);
    if (self && isClick)
    {
        OnClicked(event);
    }
    return self ? Deliver(event) : true;
}
}
