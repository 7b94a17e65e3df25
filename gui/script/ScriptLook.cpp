#include "gui/script/ScriptLook.h"

#include "core/config/ClientConfig.h"
#include "core/script/LuaSystem.h"
#include "gui/draw/GUIRenderManager.h"

namespace
{
struct FontRequest
{
    std::string Path;
    int32_t Size;
};

template <typename Value>
auto ReadField(lua_State* state, int table, const char* name)
{
    lua_pushstring(state, name);
    lua_rawget(state, table);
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
        int table = lua_gettop(state);
        if (!lua_istable(state, table))
        {
            return std::nullopt;
        }
        auto red = ReadField<uint8_t>(state, table, "r"), green = ReadField<uint8_t>(state, table, "g"),
             blue = ReadField<uint8_t>(state, table, "b"), alpha = ReadField<uint8_t>(state, table, "a");
        return red && green && blue ? std::optional(ColorRecord::FromBytes(*red, *green, *blue, alpha.value_or(255)))
                                    : std::nullopt;
    }
};

template <>
struct ScriptValue<FontRequest>
{
    static std::optional<FontRequest> Read(lua_State* state, int)
    {
        int table = lua_gettop(state);
        if (!lua_istable(state, table))
        {
            return std::nullopt;
        }
        auto path = ReadField<std::string>(state, table, "path");
        auto size = ReadField<int32_t>(state, table, "size");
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
    return font ? &UI::GUIRenderManager::Instance().CreateFont(ClientConfig::Instance().GetContentPath(font->Path),
                                                               font->Size)
                : nullptr;
}

std::optional<std::u16string> FindScriptText(std::string_view name)
{
    return FindGlobal<std::u16string>(name);
}
