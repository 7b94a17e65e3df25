/*
 * Keeps a position from 0 to 1 and shows it by a thumb, whose offset is the position times the
 * room left beside it. Dragging goes the other way, from the pointer's offset to a position.
 * Presses beside the thumb, drags and the wheel all end in SetScrollPos, which places the thumb
 * and then tells others. Init must come first, since without a thumb the position cannot be set.
 */
#include "gui/widget/GUIScrollBar.h"

#include "gui/widget/GUIManager.h"

#include <algorithm>
#include <cmath>

namespace UI
{
void GUIScrollBar::Init(std::string_view texture, bool horizontal)
{
    Horizontal = horizontal;
    SetTexture(texture);
    // The bar's rect has to be set by now: its thickness gives the side of the square thumb.
    float thickness = horizontal ? LocalRect.GetHeight() : LocalRect.GetWidth();
    if (!Thumb)
    {
        Thumb = GUIManager::Instance().AddButton({}, this);
        Thumb->SetEnable(false); // what is done to it is done to the bar
    }
    Thumb->Init(texture);
    Thumb->SetRect(GUIRect::FromEdges(0, 0, thickness, thickness));
}

void GUIScrollBar::SetThumbSize(const GUIRect& rect)
{
    if (Thumb)
    {
        // Only the size of the rect is used; the place comes from the position.
        Thumb->SetRect(rect.MovedTo({}));
        PlaceThumb();
    }
}

void GUIScrollBar::SetScrollPos(float position)
{
    // A NaN would get through the clamp, as every comparison with it is false.
    if (!Thumb || std::isnan(position))
    {
        return;
    }
    Position = std::clamp(position, 0.0f, 1.0f);
    PlaceThumb();
    // Whoever hears the notice may close the bar, so the script event needs another look.
    ElementRef self(*this);
    Notify(GUINotice::Scrolled);
    if (self)
    {
        FireScriptEvent(ScriptEvent::Change);
    }
}

void GUIScrollBar::SetRect(const GUIRect& rect)
{
    IGUIElement::SetRect(rect);
    if (Thumb)
    {
        PlaceThumb();
    }
}

float GUIScrollBar::GetRoom() const
{
    return std::max(GetExtent(LocalRect) - GetExtent(Thumb->GetLocalRect()), 0.0f);
}

void GUIScrollBar::PlaceThumb()
{
    float offset = std::round(GetRoom() * Position);
    Thumb->SetPosition(Horizontal ? GUIPoint{offset, 0} : GUIPoint{0, offset});
}

void GUIScrollBar::DragTo(GUIPoint point)
{
    // A bar of 200 with a thumb of 20 has a room of 180, and an offset of 90 gives 0.5. Without
    // room the position stays.
    float room = Thumb ? GetRoom() : 0;
    GUIPoint offset = point - GetRect().GetPosition() - Grip;
    float position = room > 0 ? (Horizontal ? offset.X : offset.Y) / room : Position;
    // Clamped before it is compared, so dragging on past an end sends no further notices.
    if (std::clamp(position, 0.0f, 1.0f) != Position)
    {
        SetScrollPos(position);
    }
}

bool GUIScrollBar::OnEvent(const GUIEvent& event)
{
    if (!Enabled)
    {
        return true;
    }
    if (event.Kind != GUIEventKind::Mouse)
    {
        return Deliver(event);
    }
    switch (event.Mouse)
    {
    case MouseAction::LeftDown:
        GUIManager::Instance().Focus(*this); // moves outside the bar arrive, too
        Grasp(event.GetPoint());
        return true;
    case MouseAction::LeftUp: GUIManager::Instance().KillFocus(*this); return true;
    case MouseAction::Moved:
        if (!HasFocus())
        {
            return Deliver(event);
        }
        DragTo(event.GetPoint());
        return true;
    case MouseAction::Wheel:
        if (WheelStep == 0)
        {
            return Deliver(event);
        }
        if (float extent = GetExtent(LocalRect); extent > 0)
        {
            // With a step of 5 and an extent of 200, one positive wheel step moves the position
            // 0.025 towards 0.
            SetScrollPos(Position - float(WheelStep * event.WheelSteps) / extent);
        }
        return true;
    default: return Deliver(event);
    }
}

// The thumb stays under the pointer where it was taken, and comes to a place beside it.
void GUIScrollBar::Grasp(GUIPoint point)
{
    if (!Thumb)
    {
        return;
    }
    const GUIRect thumb = Thumb->GetRect();
    Grip = point - thumb.GetPosition();
    if (!thumb.Contains(point))
    {
        // Gripping the thumb by its middle centres it on the pointer, as far as the room allows.
        Grip = {thumb.GetWidth() / 2, thumb.GetHeight() / 2};
        DragTo(point);
    }
}
}
