/*
 * Stands in the way of the pointer and keys only while GetShown finds a visible child, so there is
 * no flag of its own to keep in step. When no child is visible, hits and the two keys go on to
 * what is behind. SetVisible can only hide, and taking out the last child closes the screen.
 */
#include "gui/widget/GUIModalScreen.h"

#include "gui/widget/ElementRef.h"

#include <algorithm>

namespace UI
{
IGUIElement* GUIModalScreen::GetShown() const
{
    auto shown = std::ranges::find_if(GetChildren(), &IGUIElement::IsVisible);
    return shown != GetChildren().end() ? *shown : nullptr;
}

void GUIModalScreen::SetVisible(bool visible)
{
    if (visible)
    {
        return;
    }
    for (const ElementRef<> child : std::vector<ElementRef<>>(GetChildren().begin(), GetChildren().end()))
    {
        child->SetVisible(false); // whose script may close the others
    }
}

IGUIElement* GUIModalScreen::HitTest(GUIPoint point)
{
    return GetShown() ? IGUIElement::HitTest(point) : nullptr;
}

void GUIModalScreen::RemoveChild(IGUIElement& child)
{
    // The base takes the child out first; only then does an empty list mean that the last one is
    // gone.
    IGUIElement::RemoveChild(child);
    if (GetChildren().empty())
    {
        Close();
    }
}

// The key is not for the windows behind, whether this one wants it or not.
bool GUIModalScreen::TellShown(bool (IGUIElement::*onKey)())
{
    IGUIElement* shown = GetShown();
    if (shown)
    {
        (shown->*onKey)();
    }
    return shown;
}

bool GUIModalScreen::OnEscape()
{
    return TellShown(&IGUIElement::OnEscape);
}

bool GUIModalScreen::OnEnterKey()
{
    return TellShown(&IGUIElement::OnEnterKey);
}

bool GUIModalScreen::OnEvent(const GUIEvent& event)
{
    return event.Kind == GUIEventKind::Mouse || Deliver(event);
}
}
