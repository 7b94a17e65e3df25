#pragma once

#include "gui/widget/WidgetPools.h"

#include <concepts>

namespace UI
{
// A widget that somebody outside the tree keeps. False once it was closed; it then leads to a hidden stand-in, so that
// nobody has to ask before each use. Scripts hold these, too.
template <typename Widget = IGUIElement>
class ElementRef
{
public:
    static constexpr const char* ScriptName = "SIGUIElement";

    ElementRef() = default;
    ElementRef(Widget& widget) : Element(&widget), Life(widget.GetLife()) {}
    ElementRef(Widget* widget) : Element(widget), Life(widget ? widget->GetLife() : 0) {}
    template <std::derived_from<Widget> Other>
    ElementRef(const ElementRef<Other>& other) : ElementRef(other.Get())
    {
    }

    explicit operator bool() const { return Element && Element->GetLife() == Life; }
    // Null once it was closed.
    Widget* Get() const { return *this ? Element : nullptr; }
    Widget& operator*() const { return *this ? *Element : WidgetPools::Instance().GetStandIn<Widget>(); }
    Widget* operator->() const { return &**this; }

private:
    Widget* Element = nullptr;
    uint32_t Life = 0;
};

// Null for a widget of another class.
template <typename Widget>
Widget* As(IGUIElement* element)
{
    return dynamic_cast<Widget*>(element);
}
}
