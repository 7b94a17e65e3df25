/*
 * Keeps the memory of widgets and uses it again. Take hands out a free one, Recycle marks it and
 * its children as closed, and RenewClosed later builds new widgets in their place. Life grows on
 * the way, so old references can tell.
 */
#include "gui/widget/WidgetPools.h"

#include <memory>

namespace UI
{
WidgetPool::~WidgetPool()
{
    for (IGUIElement* widget : All)
    {
        // Finds the start of the whole object, which must happen while the widget still lives.
        void* memory = dynamic_cast<void*>(widget);
        std::destroy_at(widget);
        ::operator delete(memory);
    }
}

IGUIElement& WidgetPool::Take()
{
    if (Free.empty())
    {
        Free.push_back(All.emplace_back(BeginWidget(::operator new(Size))));
    }
    IGUIElement& widget = *Free.back();
    Free.pop_back();
    widget.Pool = this;
    return widget;
}

IGUIElement& WidgetPool::GetStandIn()
{
    if (StandIn && (StandIn->Parent || !StandIn->Children.empty()))
    {
        // a careless window has built with it
        StandIn->Close();
    }
    if (!StandIn)
    {
        StandIn = &Take();
    }
    StandIn->Visible = false;
    StandIn->Receiver = nullptr;
    return *StandIn;
}

void WidgetPool::Renew(IGUIElement& closed)
{
    void* memory = dynamic_cast<void*>(&closed);
    std::destroy_at(&closed);
    Free.push_back(BeginWidget(memory));
}

WidgetPool& WidgetPools::GetPool(std::type_index type, size_t size, WidgetPool::Begin begin)
{
    return Pools.try_emplace(type, size, begin).first->second;
}

void WidgetPools::Recycle(IGUIElement& widget)
{
    // A widget closed twice is entered once; otherwise it would be renewed and handed out twice.
    if (std::exchange(widget.Released, true))
    {
        return;
    }
    ++widget.Life;
    widget.Parent = nullptr;
    widget.Receiver = nullptr;
    Closed.push_back(&widget);
    widget.Pool->Forget(widget);
    for (IGUIElement* child : widget.Children)
    {
        Recycle(*child);
    }
}

void WidgetPools::RenewClosed()
{
    for (IGUIElement* widget : std::exchange(Closed, {}))
    {
        WidgetPool* pool = widget->Pool;
        // Renew starts Life at 0 again, so it is kept here: 5 in use becomes 6 when closed and 7
        // when renewed.
        uint32_t life = widget->Life;
        pool->Renew(*widget);
        widget->Life = life + 1; // a reference that its own last call took is false, too
    }
}
}
