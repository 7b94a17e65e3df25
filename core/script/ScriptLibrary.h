#pragma once

#include <lua.hpp>
#include <string>
#include <string_view>

// Opens Lua's standard libraries, as far as scripts may use them. They may calculate, print, ask for the time, read
// files of the game folder, load scripts from there and call the functions that the game binds. They write no file,
// reach no process and nothing of Lua's inside, and none of these functions escapes the limits.
void OpenScriptLibrary(lua_State* state);

// Pushes the script as a function; false and an error text when it can't be read. Compiled ones are refused: Lua does
// not check them, and a damaged one crashes it.
bool PushScript(lua_State* state, std::string_view text, const char* name);
bool PushScriptFile(lua_State* state, std::string_view file);
