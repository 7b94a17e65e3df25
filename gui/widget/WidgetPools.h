#pragma once

#include "gui/widget/IGUIElement.h"
#include "Lib_Base/Inc/Singleton.h"

#include <map>
#include <memory>
#include <typeindex>
#include <vector>

namespace UI
{
class AnyWidgetPool
{
public:
    virtual ~AnyWidgetPool() = default;
    // The closed widget becomes a new one that can be taken.
    virtual void Renew(IGUIElement& closed) = 0;
};

template <typename Widget>
class WidgetPool final : public AnyWidgetPool
{
public:
    Widget& Take()
    {
        if (Free.empty())
        {
            return *All.emplace_back(std::make_unique<Widget>());
        }
        Widget* widget = Free.back();
        Free.pop_back();
        return *widget;
    }

    void Renew(IGUIElement& closed) override
    {
        auto* widget = static_cast<Widget*>(&closed);
        std::destroy_at(widget);
        Free.push_back(std::construct_at(widget));
    }

private:
    std::vector<std::unique_ptr<Widget>> All;
    std::vector<Widget*> Free;
};

// All widgets, by their class. The memory of a closed one stays, so whoever keeps a widget can always ask it whether it
// is still the same.
class WidgetPools : public Singleton<WidgetPools>
{
public:
    template <typename Widget>
    Widget& Take()
    {
        Place& place = GetPlace<Widget>();
        Widget& widget = static_cast<WidgetPool<Widget>&>(*place.Pool).Take();
        widget.Pool = place.Pool.get();
        return widget;
    }

    // In place of one that is gone: hidden, outside the tree, and known to nobody.
    template <typename Widget>
    Widget& GetStandIn()
    {
        Place& place = GetPlace<Widget>();
        if (place.StandIn && (place.StandIn->Parent || !place.StandIn->Children.empty()))
        {
            // a careless window has built with it
            place.StandIn->Close();
        }
        if (!place.StandIn)
        {
            place.StandIn = &Take<Widget>();
        }
        place.StandIn->Visible = false;
        place.StandIn->Receiver = nullptr;
        return static_cast<Widget&>(*place.StandIn);
    }

    // Gives the widget, with its children, another life number. Its memory is used again after RenewClosed().
    void Recycle(IGUIElement& widget);
    // While no code of a widget runs.
    void RenewClosed();

private:
    struct Place
    {
        std::unique_ptr<AnyWidgetPool> Pool;
        IGUIElement* StandIn = nullptr;
    };

    template <typename Widget>
    Place& GetPlace()
    {
        Place& place = Places[typeid(Widget)];
        if (!place.Pool)
        {
            place.Pool = std::make_unique<WidgetPool<Widget>>();
        }
        return place;
    }

    std::map<std::type_index, Place> Places;
    std::vector<IGUIElement*> Closed;
};
}
