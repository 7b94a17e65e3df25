#include "core/script/ScriptLimits.h"

#include <cstdlib>
#include <initializer_list>

constexpr int InstructionsPerStep = 100'000;
constexpr int MostSteps = 500; // less than a second
constexpr size_t MostMemory = 256 << 20;

int ScriptLimits::Call(lua_State* state, int argumentCount, int resultCount)
{
    if (Running)
    {
        return lua_pcall(state, argumentCount, resultCount, 0);
    }
    Running = state;
    Steps = 0;
    lua_sethook(state, OnStep, LUA_MASKCOUNT, InstructionsPerStep);
    int result = lua_pcall(state, argumentCount, resultCount, 0);
    lua_sethook(state, nullptr, 0, 0);
    Running = nullptr;
    return result;
}

// Coroutines take this hook over from whoever makes them and keep it from call to call, so the steps are counted here.
void ScriptLimits::OnStep(lua_State* state, lua_Debug*)
{
    void* limits = nullptr;
    lua_getallocf(state, &limits);
    auto& self = *static_cast<ScriptLimits*>(limits);
    if (++self.Steps < MostSteps)
    {
        return;
    }
    // The script may catch the error and go on, or be a coroutine whose caller does. So every further instruction of
    // both is an error, too.
    for (lua_State* each : {state, self.Running})
    {
        lua_sethook(each, OnStep, LUA_MASKCOUNT, 1);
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
