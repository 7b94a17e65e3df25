#include "gui/widget/WidgetPools.h"

namespace UI
{
void WidgetPools::Recycle(IGUIElement& widget)
{
    if (std::exchange(widget.Released, true))
    {
        return;
    }
    ++widget.Life;
    widget.Parent = nullptr;
    widget.Receiver = nullptr;
    Closed.push_back(&widget);
    for (auto& [type, place] : Places)
    {
        place.StandIn = place.StandIn == &widget ? nullptr : place.StandIn;
    }
    for (IGUIElement* child : widget.Children)
    {
        Recycle(*child);
    }
}

void WidgetPools::RenewClosed()
{
    for (IGUIElement* widget : std::exchange(Closed, {}))
    {
        AnyWidgetPool* pool = widget->Pool;
        uint32_t life = widget->Life;
        pool->Renew(*widget);
        widget->Life = life + 1; // a reference that its own last call took is false, too
    }
}
}
