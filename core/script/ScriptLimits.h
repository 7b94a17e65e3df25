#pragma once

#include <chrono>
#include <cstddef>
#include <lua.hpp>

// How much time and memory a call into the scripts may use up, so that a damaged script ends with an error and does not
// take the game with it. The functions of the game that it calls count, too. No script can catch the error for too much
// time, and after each there is less of it: the next frame may call the same one.
class ScriptLimits
{
public:
    // A state whose scripts keep to the limits; null without memory.
    lua_State* Open();

    // As lua_pcall() without a function for errors. Every call into a script goes through here.
    int Call(lua_State* state, int argumentCount, int resultCount);

    bool IsRunning() const { return Running; }

    // The whole time again. Where the player waits anyway, scripts may have much to do.
    void Renew() { Allowed = MostAllowed; }

    // For what scripts call: an error once the time is used up.
    static void Check(lua_State* state);
    // The same for work that Lua does not count as instructions. A step takes some nanoseconds.
    static void Spend(lua_State* state, size_t steps);
    // Whether that error is on its way.
    static bool IsOver(lua_State* state) { return Of(state).Over; }

private:
    using Clock = std::chrono::steady_clock; // the game's own may stand still

    static ScriptLimits& Of(lua_State* state);
    static void OnInstructions(lua_State* state, lua_Debug*);
    static void* Allocate(void* limits, void* block, size_t oldSize, size_t newSize);

    bool IsTimeUp();
    bool IsTimeUpAfter(size_t steps);
    void CollectGarbage(lua_State* state);

    static constexpr std::chrono::nanoseconds MostAllowed = std::chrono::seconds(1);
    std::chrono::nanoseconds Allowed = MostAllowed;
    std::chrono::nanoseconds Start{}; // in processor time
    Clock::time_point NextLook;       // at that time; none yet in a short call
    size_t Steps = 0;                 // since the last look at the clock
    bool Running = false;
    bool Over = false;

    size_t Used = 0;
    size_t Kept = 0; // after the last collection
    bool Refused = false;
};
