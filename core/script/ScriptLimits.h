#pragma once

#include <cstddef>
#include <lua.hpp>

// How much time and memory a call into the scripts may use up, so that a damaged script ends with an error and does not
// take the game with it.
class ScriptLimits
{
public:
    // As lua_pcall() without a function for errors. Every call into a script goes through here.
    int Call(lua_State* state, int argumentCount, int resultCount);

    // For lua_newstate(), with the limits as its user data.
    static void* Allocate(void* limits, void* block, size_t oldSize, size_t newSize);

private:
    static void OnStep(lua_State* state, lua_Debug*);

    size_t Used = 0;
    lua_State* Running = nullptr; // in the outermost call
    int Steps = 0;                // of that call
};
