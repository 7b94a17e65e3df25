/*
 * Finds and makes the tables behind dotted names, and keeps the userdata in which scripts hold C++
 * objects. Names are walked part by part from the table of globals, with just the current table
 * left on the stack after each step. Objects of one class share a metatable, stored in the
 * registry under the class name, and that metatable is also how they are recognized later.
 */
#include "core/script/ScriptValue.h"

#include <algorithm>

namespace
{
// Cuts the first part off the name and pushes it: "Font.size" pushes "Font" and leaves "size". The
// last part has no dot, so the minimum keeps the cut within the name.
void PushKey(lua_State* state, std::string_view& name)
{
    std::string_view key = name.substr(0, name.find('.'));
    name.remove_prefix(std::min(key.size() + 1, name.size()));
    lua_pushlstring(state, key.data(), key.size());
}
}

void PushScriptGlobal(lua_State* state, std::string_view name)
{
    lua_pushvalue(state, LUA_GLOBALSINDEX);
    for (bool isGlobal = true; !name.empty(); isGlobal = false)
    {
        PushKey(state, name);
        if (!lua_istable(state, -2))
        {
            luaL_error(state, "GetTable '%s' is nil \n", lua_tostring(state, -1));
        }
        // The key is kept for the error text. From table, key, value the value then replaces the
        // table, and the key is popped.
        lua_pushvalue(state, -1);
        lua_gettable(state, -3);
        // Only a missing first part is an error here. A later nil is a valid result when it is the
        // last part, and otherwise fails the table check of the next round.
        if (isGlobal && lua_isnil(state, -1))
        {
            luaL_error(state, "GetGlobal: '%s' is nil \n", lua_tostring(state, -2));
        }
        lua_replace(state, -3);
        lua_pop(state, 1);
    }
}

void PushScriptFunction(lua_State* state, std::string_view name)
{
    PushScriptGlobal(state, name);
    if (lua_isnil(state, -1))
    {
        luaL_error(state, "GetGlobal: '%s' is nil \n", std::string(name).c_str());
    }
}

void PushScriptTable(lua_State* state, std::string_view name)
{
    lua_pushvalue(state, LUA_GLOBALSINDEX);
    while (!name.empty())
    {
        PushKey(state, name);
        lua_pushvalue(state, -1);
        // Raw access runs no metamethods. Whatever is there but is no table gets replaced by a new
        // one.
        lua_rawget(state, -3);
        if (!lua_istable(state, -1))
        {
            lua_pop(state, 1);
            lua_newtable(state);
            lua_pushvalue(state, -2);
            lua_pushvalue(state, -2);
            lua_rawset(state, -5);
        }
        lua_replace(state, -3);
        lua_pop(state, 1);
    }
}

void* NewScriptObject(lua_State* state, size_t size, const char* name)
{
    void* object = lua_newuserdata(state, size);
    luaL_getmetatable(state, name);
    // The first object of a class makes the metatable. Its "__index" is the table of that name, so
    // functions added there later reach existing objects too.
    if (lua_isnil(state, -1))
    {
        lua_pop(state, 1);
        lua_newtable(state);
        PushScriptTable(state, name);
        lua_setfield(state, -2, "__index");
        // Scripts never see this table: Lua would run a function "__gc" in it without any limit.
        lua_pushboolean(state, false);
        lua_setfield(state, -2, "__metatable");
        lua_pushvalue(state, -1);
        lua_setfield(state, LUA_REGISTRYINDEX, name);
    }
    lua_setmetatable(state, -2);
    return object;
}

const void* FindScriptObject(lua_State* state, int index, const char* name)
{
    void* object = lua_touserdata(state, index);
    if (!object || !lua_getmetatable(state, index))
    {
        // Nothing has been pushed in either case, so there is nothing to pop.
        return nullptr;
    }
    luaL_getmetatable(state, name);
    bool isSame = lua_rawequal(state, -1, -2);
    lua_pop(state, 2);
    return isSame ? object : nullptr;
}
