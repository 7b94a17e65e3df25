/*
 * Compares LuaSystem with the bare Lua interface in both directions: C++ that calls a script
 * function 1000 times, and a script loop that calls a C++ function 1000 times. Both sides run the
 * same script source.
 */
#include "benchmarks/Compare.h"
#include "core/script/LuaSystem.h"

#include <memory>

namespace
{
constexpr char Functions[] = "function Update(life, name) return life end\n"
                             "function Fill(count) for i = 1, count do Bar.Set(i, 'life') end end";
constexpr int Count = 1000;

int Shown = 0;

void CallScript(benchmark::State& state)
{
    LuaSystem lua;
    lua.DoString(Functions);
    for (auto _ : state)
    {
        for (int i = 0; i < Count; ++i)
        {
            Shown += *lua.Call<int>("Update", i, "life");
        }
    }
}

void CallFromScript(benchmark::State& state)
{
    LuaSystem lua;
    lua.DoString(Functions);
    lua.Bind("Bar.Set", [](int life, const std::string& name) { Shown += life + name.size(); });
    for (auto _ : state)
    {
        // One call makes 1000 calls of Bar.Set, which add 500,500 for the numbers and 4,000 for
        // the lengths of 'life'.
        lua.Call("Fill", Count);
    }
}

// The same by hand, without limits, names in tables or care about errors.
struct PlainLua
{
    PlainLua()
    {
        luaL_openlibs(State.get());
        luaL_dostring(State.get(), Functions);
    }
    std::unique_ptr<lua_State, decltype(&lua_close)> State{luaL_newstate(), lua_close};
};

void CallPlainScript(benchmark::State& state)
{
    PlainLua lua;
    for (auto _ : state)
    {
        for (int i = 0; i < Count; ++i)
        {
            lua_getglobal(lua.State.get(), "Update");
            lua_pushinteger(lua.State.get(), i);
            lua_pushstring(lua.State.get(), "life");
            // Takes the function and its two arguments off the stack and leaves one result, which
            // must be popped below or the stack grows with every call.
            lua_pcall(lua.State.get(), 2, 1, 0);
            Shown += lua_tointeger(lua.State.get(), -1);
            lua_pop(lua.State.get(), 1);
        }
    }
}

int SetPlain(lua_State* state)
{
    // Takes the length from Lua itself, without making a std::string. Returning 0 means that there
    // are no results.
    Shown += luaL_checkint(state, 1) + lua_objlen(state, 2);
    return 0;
}

void CallFromPlainScript(benchmark::State& state)
{
    PlainLua lua;
    constexpr luaL_Reg bar[] = {{"Set", SetPlain}, {nullptr, nullptr}};
    luaL_register(lua.State.get(), "Bar", bar);
    for (auto _ : state)
    {
        lua_getglobal(lua.State.get(), "Fill");
        lua_pushinteger(lua.State.get(), Count);
        lua_pcall(lua.State.get(), 1, 0, 0);
    }
}

// The second pair is added only if the first Compare returns true.
const bool Added =
    Compare("script-call", CallScript, CallPlainScript) && Compare("script-bind", CallFromScript, CallFromPlainScript);
}
