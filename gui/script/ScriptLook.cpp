#include "gui/script/ScriptLook.h"

#include "core/script/LuaSystem.h"
#include "gui/draw/GUIRenderManager.h"

namespace
{
struct FontRequest
{
    std::string Path;
    float Size;
};

// Of the value at the top of the stack: nothing when it is no table.
template <typename Value>
std::optional<Value> ReadField(lua_State* state, const char* name)
{
    if (!lua_istable(state, -1))
    {
        return std::nullopt;
    }
    lua_pushstring(state, name);
    lua_rawget(state, -2);
    auto value = ScriptValue<Value>::Read(state, -1);
    lua_pop(state, 1);
    return value;
}

// A field of the table of all globals may be missing; a global may not.
template <typename Value>
auto FindGlobal(std::string_view name)
{
    return LuaSystem::Instance().GetGlobal<Value>("_G." + std::string(name));
}
}

template <>
struct ScriptValue<ColorRecord>
{
    static std::optional<ColorRecord> Read(lua_State* state, int)
    {
        auto red = ReadField<uint8_t>(state, "r"), green = ReadField<uint8_t>(state, "g"),
             blue = ReadField<uint8_t>(state, "b"), alpha = ReadField<uint8_t>(state, "a");
        return red && green && blue ? std::optional(ColorRecord::FromBytes(*red, *green, *blue, alpha.value_or(255)))
                                    : std::nullopt;
    }
};

template <>
struct ScriptValue<FontRequest>
{
    static std::optional<FontRequest> Read(lua_State* state, int)
    {
        auto path = ReadField<std::string>(state, "path");
        auto size = ReadField<float>(state, "size");
        return path && !path->empty() && size ? std::optional(FontRequest{*path, *size}) : std::nullopt;
    }
};

std::optional<ColorRecord> FindScriptColor(std::string_view name)
{
    return FindGlobal<ColorRecord>(name);
}

const UI::GUIFont* FindScriptFont(std::string_view name)
{
    auto font = FindGlobal<FontRequest>(name);
    return font ? &UI::GUIRenderManager::Instance().CreateFont(font->Path, font->Size) : nullptr;
}

std::optional<std::u16string> FindScriptText(std::string_view name)
{
    return FindGlobal<std::u16string>(name);
}
