#include "core/script/ScriptLimits.h"

#include <cstdlib>
#include <initializer_list>

constexpr int MostInstructions = 50'000'000; // less than a second
constexpr size_t MostMemory = 256 << 20;

int ScriptLimits::Call(lua_State* state, int argumentCount, int resultCount)
{
    if (Running)
    {
        return lua_pcall(state, argumentCount, resultCount, 0);
    }
    Running = state;
    lua_sethook(state, Stop, LUA_MASKCOUNT, MostInstructions);
    int result = lua_pcall(state, argumentCount, resultCount, 0);
    lua_sethook(state, nullptr, 0, 0);
    Running = nullptr;
    return result;
}

// The script may catch the error and go on, or be a coroutine whose caller does. So every further instruction of both
// is an error, too.
void ScriptLimits::Stop(lua_State* state, lua_Debug*)
{
    void* limits = nullptr;
    lua_getallocf(state, &limits);
    for (lua_State* each : {state, static_cast<ScriptLimits*>(limits)->Running})
    {
        lua_sethook(each, Stop, LUA_MASKCOUNT, 1);
    }
    luaL_where(state, 0);
    lua_pushliteral(state, "the script finds no end");
    lua_concat(state, 2);
    lua_error(state);
}

// Only scripts are refused memory: elsewhere Lua would end the process.
void* ScriptLimits::Allocate(void* limits, void* block, size_t oldSize, size_t newSize)
{
    auto& self = *static_cast<ScriptLimits*>(limits);
    size_t used = self.Used - oldSize + newSize;
    if (newSize > oldSize && self.Running && used > MostMemory)
    {
        return nullptr;
    }
    void* changed = newSize == 0 ? nullptr : realloc(block, newSize);
    if (newSize == 0)
    {
        free(block);
    }
    self.Used = changed || newSize == 0 ? used : self.Used;
    return changed;
}
