#pragma once

#include "platform/Text.h"

#include <cmath>
#include <concepts>
#include <cstdint>
#include <lua.hpp>
#include <map>
#include <new>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

// How a type of C++ and the values of scripts become each other. Read() answers nothing for a value of another kind;
// neither of the two runs code of a script.
template <typename Value>
struct ScriptValue;

template <>
struct ScriptValue<bool>
{
    static std::optional<bool> Read(lua_State* state, int index)
    {
        return lua_isboolean(state, index) ? std::optional(lua_toboolean(state, index) != 0) : std::nullopt;
    }
    static void Push(lua_State* state, bool value) { lua_pushboolean(state, value); }
};

// Also a text that reads as a number. Integers are cut towards zero, and -1 is the highest one without a sign. What has
// more bits than the type or is not finite is no number.
template <typename Number>
    requires std::is_arithmetic_v<Number>
struct ScriptValue<Number>
{
    static std::optional<Number> Read(lua_State* state, int index)
    {
        using Cut = std::conditional_t<std::is_integral_v<Number>, int64_t, Number>;
        constexpr size_t bits = std::is_integral_v<Number> && sizeof(Number) < 8 ? 8 * sizeof(Number) : 63;
        double value = lua_tonumber(state, index);
        bool fits = std::abs(value) < double(uint64_t(1) << bits) && lua_isnumber(state, index);
        return fits ? std::optional(static_cast<Number>(static_cast<Cut>(value))) : std::nullopt;
    }
    static void Push(lua_State* state, Number value) { lua_pushnumber(state, static_cast<double>(value)); }
};

// UTF-8, or a number.
template <std::convertible_to<std::string_view> Text>
struct ScriptValue<Text>
{
    static std::optional<std::string> Read(lua_State* state, int index)
    {
        size_t size = 0;
        const char* text = lua_tolstring(state, index, &size);
        return text ? std::optional(std::string(text, size)) : std::nullopt;
    }
    static void Push(lua_State* state, std::string_view text) { lua_pushlstring(state, text.data(), text.size()); }
};

// The game's own texts, which scripts see in UTF-8.
template <std::convertible_to<std::u16string_view> Text>
struct ScriptValue<Text>
{
    static std::optional<std::u16string> Read(lua_State* state, int index)
    {
        auto text = ScriptValue<std::string>::Read(state, index);
        return text ? std::optional(Utf8ToWide(*text)) : std::nullopt;
    }
    static void Push(lua_State* state, std::u16string_view text)
    {
        ScriptValue<std::string>::Push(state, WideToUtf8(text));
    }
};

// The value, or nil and whatever else does not fit.
template <typename Value>
struct ScriptValue<std::optional<Value>>
{
    static auto Read(lua_State* state, int index)
    {
        auto value = ScriptValue<Value>::Read(state, index);
        return std::optional<decltype(value)>(std::move(value));
    }
    static void Push(lua_State* state, const std::optional<Value>& value)
    {
        value ? ScriptValue<Value>::Push(state, *value) : lua_pushnil(state);
    }
};

// The first kind that fits.
template <typename... Kinds>
struct ScriptValue<std::variant<Kinds...>>
{
    using Variant = std::variant<Kinds...>;

    static std::optional<Variant> Read(lua_State* state, int index)
    {
        std::optional<Variant> value;
        auto fits = [&](auto read) { return read && (value = Variant(std::move(*read))); };
        (fits(ScriptValue<Kinds>::Read(state, index)) || ...);
        return value;
    }
    static void Push(lua_State* state, const Variant& value)
    {
        std::visit([state](const auto& kind) { ScriptValue<std::decay_t<decltype(kind)>>::Push(state, kind); }, value);
    }
};

// The elements 1, 2 … before the first that is missing or of another kind.
template <typename Element>
struct ScriptValue<std::vector<Element>>
{
    static std::optional<std::vector<Element>> Read(lua_State* state, int index)
    {
        if (!lua_istable(state, index))
        {
            return std::nullopt;
        }
        std::vector<Element> list;
        for (int i = 1;; ++i)
        {
            lua_rawgeti(state, index, i);
            auto element = lua_isnil(state, -1) ? std::nullopt : ScriptValue<Element>::Read(state, -1);
            lua_pop(state, 1);
            if (!element)
            {
                return list;
            }
            list.push_back(std::move(*element));
        }
    }
    static void Push(lua_State* state, const std::vector<Element>& list)
    {
        lua_createtable(state, int(list.size()), 0);
        for (int i = 0; const Element& element : list)
        {
            ScriptValue<Element>::Push(state, element);
            lua_rawseti(state, -2, ++i);
        }
    }
};

template <typename Key, typename Value>
struct ScriptValue<std::map<Key, Value>>
{
    static void Push(lua_State* state, const std::map<Key, Value>& table)
    {
        lua_createtable(state, 0, int(table.size()));
        for (const auto& [key, value] : table)
        {
            ScriptValue<Key>::Push(state, key);
            ScriptValue<Value>::Push(state, value);
            lua_rawset(state, -3);
        }
    }
};

// Lua has room for a few values only, and writes past the end when nobody asks for more.
inline void ReserveScriptStack(lua_State* state, size_t count)
{
    luaL_checkstack(state, int(count) + LUA_MINSTACK, "too many values");
}

// Several results of a function.
template <typename... Values>
struct ScriptValue<std::tuple<Values...>>
{
    static void Push(lua_State* state, const std::tuple<Values...>& values)
    {
        ReserveScriptStack(state, sizeof...(Values));
        std::apply([&](const Values&... each) { (ScriptValue<Values>::Push(state, each), ...); }, values);
    }
};

// Pushes what a name such as "Font.size" leads to. It may run code of a script, and is an error when there is no Font.
void PushScriptGlobal(lua_State* state, std::string_view name);
void PushScriptFunction(lua_State* state, std::string_view name); // an error, too, when there is none

// Pushes the table of that name, and makes it when there is none. Without a name it is that of the globals.
void PushScriptTable(lua_State* state, std::string_view name);

// Of a class with a ScriptName scripts hold copies. Their methods are the functions in the table of that name.
template <typename Object>
concept ScriptObject = requires
{
    std::string_view(Object::ScriptName);
};

void* NewScriptObject(lua_State* state, size_t size, const char* name);
const void* FindScriptObject(lua_State* state, int index, const char* name);

template <ScriptObject Object>
struct ScriptValue<Object>
{
    static_assert(std::is_trivially_copyable_v<Object>, "nobody destroys it");

    static std::optional<Object> Read(lua_State* state, int index)
    {
        auto* object = static_cast<const Object*>(FindScriptObject(state, index, Object::ScriptName));
        return object ? std::optional(*object) : std::nullopt;
    }
    static void Push(lua_State* state, const Object& object)
    {
        new (NewScriptObject(state, sizeof(Object), Object::ScriptName)) Object(object);
    }
};
