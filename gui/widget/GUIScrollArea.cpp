/*
 * Scrolls by a bar that knows only a fraction from 0 to 1. The hidden height, which is the
 * content's height less the area's own, turns this fraction into a shift for the children and a
 * wanted height back into a fraction. Without a bar the hidden height is 0, and this keeps the
 * other methods from using a bar that is not there.
 */
#include "gui/widget/GUIScrollArea.h"

#include "gui/widget/GUIManager.h"

#include <algorithm>
#include <cmath>

namespace UI
{
GUIScrollBar& GUIScrollArea::GetScrollBar()
{
    if (!ScrollBar)
    {
        ScrollBar = GUIManager::Instance().AddScrollBar({}, this);
        ScrollBar->SetWheelStep(0);
        CanHover = true; // the wheel turns over it
    }
    return *ScrollBar;
}

void GUIScrollArea::TakeScrollBar(GUIScrollArea& other)
{
    GUIScrollBar& taken = other.GetScrollBar();
    GetScrollBar().Close();
    AddChild(taken);
    ScrollBar = taken;
    // Otherwise both areas would scroll by the same bar.
    other.ScrollBar = nullptr;
}

bool GUIScrollArea::OnEvent(const GUIEvent& event)
{
    if (event.Is(GUINotice::Scrolled) && event.Element == ScrollBar.Get())
    {
        Changed();
    }
    if (event.Is(MouseAction::Wheel) && GetHiddenHeight() > 0)
    {
        constexpr float notch = 60;
        // With 300 hidden and the bar at 0.5, one positive step goes from 150 to 90, which is
        // position 0.3.
        ScrollToHeight(GetHiddenHeight() * ScrollBar->GetScrollPos() - notch * float(event.WheelSteps));
        return true;
    }
    return Deliver(event);
}

float GUIScrollArea::GetScroll() const
{
    return ScrollBar ? -std::round(GetHiddenHeight() * ScrollBar->GetScrollPos()) : 0;
}

std::optional<float> GUIScrollArea::GetChildShift(const IGUIElement& child, float scroll) const
{
    // The bar stays where it is while the content moves, and has no shift at all when nothing is
    // hidden.
    if (IsScrollBar(child))
    {
        return GetHiddenHeight() > 0 ? std::optional(0.0f) : std::nullopt;
    }
    const GUIRect& place = child.GetLocalRect();
    bool isSeen = place.Bottom + scroll >= 0 && place.Top + scroll <= LocalRect.GetHeight();
    return isSeen ? std::optional(scroll) : std::nullopt;
}

float GUIScrollArea::GetHiddenHeight() const
{
    return ScrollBar ? std::max(GetContentHeight() - LocalRect.GetHeight(), 0.0f) : 0;
}

void GUIScrollArea::ScrollToHeight(float height)
{
    if (float hidden = GetHiddenHeight(); hidden > 0)
    {
        ScrollBar->SetScrollPos(height / hidden);
    }
}

float GUIScrollArea::GetRowWidth() const
{
    // The hidden height is tested first, since it is above 0 only when there is a bar to ask.
    const bool isBeside = GetHiddenHeight() > 0 && ScrollBar->IsVisible();
    return LocalRect.GetWidth() - (isBeside ? ScrollBar->GetLocalRect().GetWidth() : 0);
}
}
