#pragma once

#include "core/script/ScriptValue.h"
#include "gui/widget/ElementRef.h"

// What functions for scripts take for a handle: a widget of that class that is still there. All others are like a
// missing argument.
template <std::derived_from<UI::IGUIElement> Widget>
struct ScriptValue<Widget*>
{
    static std::optional<Widget*> Read(lua_State* state, int index)
    {
        auto handle = ScriptValue<UI::ElementRef<>>::Read(state, index);
        auto* widget = handle ? UI::As<Widget>(handle->Get()) : nullptr;
        return widget ? std::optional(widget) : std::nullopt;
    }
};
