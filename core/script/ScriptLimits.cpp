#include "core/script/ScriptLimits.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <utility>

namespace
{
using namespace std::chrono_literals;

constexpr int InstructionsPerLook = 1000;
constexpr size_t StepsPerLook = 50'000;
constexpr std::chrono::nanoseconds LeastAllowed = 50ms;

constexpr size_t MostMemory = 128 << 20;
constexpr size_t LargestBlock = 16 << 20; // a text or a table: bounds what one instruction may have to do

constexpr char OverError[] = "the script finds no end";

// Of this thread: what the rest of the machine does is not the script's fault.
std::chrono::nanoseconds GetProcessorTime()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

void RaiseOver(lua_State* state, int level)
{
    luaL_where(state, level);
    lua_pushstring(state, OverError);
    lua_concat(state, 2);
    lua_error(state);
}
}

lua_State* ScriptLimits::Open()
{
    lua_State* state = lua_newstate(Allocate, this);
    if (state)
    {
        lua_sethook(state, OnInstructions, LUA_MASKCOUNT, InstructionsPerLook); // coroutines inherit it
    }
    return state;
}

int ScriptLimits::Call(lua_State* state, int argumentCount, int resultCount)
{
    if (Running)
    {
        return lua_pcall(state, argumentCount, resultCount, 0);
    }
    Running = true;
    NextLook = {};
    int result = lua_pcall(state, argumentCount, resultCount, 0);
    Running = false;
    if (std::exchange(Over, false))
    {
        Allowed = std::max(Allowed / 2, LeastAllowed);
        if (result == LUA_ERRMEM) // Allocate() can't say why it refuses
        {
            lua_pop(state, 1);
            lua_pushstring(state, OverError);
        }
    }
    if (std::exchange(Refused, false))
    {
        CollectGarbage(state);
    }
    return result;
}

void ScriptLimits::Check(lua_State* state)
{
    if (Of(state).IsTimeUp())
    {
        RaiseOver(state, 1);
    }
}

void ScriptLimits::Spend(lua_State* state, size_t steps)
{
    if (Of(state).IsTimeUpAfter(steps))
    {
        RaiseOver(state, 1);
    }
}

ScriptLimits& ScriptLimits::Of(lua_State* state)
{
    void* limits = nullptr;
    lua_getallocf(state, &limits);
    return *static_cast<ScriptLimits*>(limits);
}

void ScriptLimits::OnInstructions(lua_State* state, lua_Debug*)
{
    if (Of(state).IsTimeUp())
    {
        RaiseOver(state, 0);
    }
}

bool ScriptLimits::IsTimeUpAfter(size_t steps)
{
    Steps += steps;
    return Steps > StepsPerLook && IsTimeUp();
}

bool ScriptLimits::IsTimeUp()
{
    Steps = 0;
    if (Over || !Running)
    {
        return Over;
    }
    Clock::time_point now = Clock::now();
    if (NextLook == Clock::time_point())
    {
        Start = GetProcessorTime();
        NextLook = now + Allowed;
    }
    else if (now >= NextLook) // reading the processor time takes much longer
    {
        auto left = Allowed - (GetProcessorTime() - Start);
        NextLook = now + left;
        Over = left <= 0ns;
    }
    return Over;
}

// Only scripts are refused memory: elsewhere Lua would end the process.
void* ScriptLimits::Allocate(void* limits, void* block, size_t oldSize, size_t newSize)
{
    auto& self = *static_cast<ScriptLimits*>(limits);
    if (newSize == 0)
    {
        free(block);
        self.Used -= oldSize;
        return nullptr;
    }
    bool isFull = self.Used - oldSize + newSize > MostMemory || newSize > LargestBlock;
    if (self.Running && newSize > oldSize && (isFull || self.IsTimeUpAfter(newSize / 16)))
    {
        self.Refused = true;
        return nullptr;
    }
    void* changed = realloc(block, newSize);
    self.Used += changed ? newSize - oldSize : 0;
    return changed;
}

// Lua's own collector waits for the memory to double, and would never run again near the limit. Scripts that keep
// nearly everything are refused memory in every frame, so what takes long is done only when there is much to gain.
void ScriptLimits::CollectGarbage(lua_State* state)
{
    constexpr int step = 8 << 10; // KB
    bool isMuch = Used > Kept + MostMemory / 8;
    lua_gc(state, isMuch ? LUA_GCCOLLECT : LUA_GCSTEP, step);
    Kept = Used;
}
