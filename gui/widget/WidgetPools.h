#pragma once

#include "gui/widget/IGUIElement.h"
#include "Lib_Base/Inc/Singleton.h"

#include <map>
#include <new>
#include <typeindex>
#include <vector>

namespace UI
{
// Of one class. What a widget needs of its class is one function, so that whoever uses widgets compiles little of them.
class WidgetPool
{
public:
    using Begin = IGUIElement* (*)(void* memory);

    WidgetPool(size_t size, Begin begin) : Size(size), BeginWidget(begin) {}
    ~WidgetPool();
    WidgetPool(const WidgetPool&) = delete;
    WidgetPool& operator=(const WidgetPool&) = delete;

    IGUIElement& Take();
    // In place of one that is gone: hidden, outside the tree, and known to nobody.
    IGUIElement& GetStandIn();
    // The closed widget becomes a new one that can be taken.
    void Renew(IGUIElement& closed);
    void Forget(const IGUIElement& closed) { StandIn = StandIn == &closed ? nullptr : StandIn; }

private:
    size_t Size;
    Begin BeginWidget;
    std::vector<IGUIElement*> All, Free;
    IGUIElement* StandIn = nullptr;
};

// All widgets, by their class. The memory of a closed one stays, so whoever keeps a widget can always ask it whether it
// is still the same.
class WidgetPools : public Singleton<WidgetPools>
{
public:
    template <typename Widget>
    Widget& Take()
    {
        return static_cast<Widget&>(GetPool<Widget>().Take());
    }

    template <typename Widget>
    Widget& GetStandIn()
    {
        return static_cast<Widget&>(GetPool<Widget>().GetStandIn());
    }

    // Gives the widget, with its children, another life number. Its memory is used again after RenewClosed().
    void Recycle(IGUIElement& widget);
    // While no code of a widget runs.
    void RenewClosed();

private:
    template <typename Widget>
    WidgetPool& GetPool()
    {
        static_assert(alignof(Widget) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);
        return GetPool(typeid(Widget), sizeof(Widget),
                       [](void* memory) -> IGUIElement* { return new (memory) Widget(); });
    }
    WidgetPool& GetPool(std::type_index type, size_t size, WidgetPool::Begin begin);

    std::map<std::type_index, WidgetPool> Pools;
    std::vector<IGUIElement*> Closed;
};
}
