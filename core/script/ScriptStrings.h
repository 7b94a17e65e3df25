#pragma once

#include <lua.hpp>

// Puts find, match, gmatch and gsub on ScriptPattern, and keeps the others from running long without an instruction.
void MendStringLibrary(lua_State* state);
