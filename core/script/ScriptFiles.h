#pragma once

struct lua_State;

// Gives scripts the "io" library, as far as they may use it: they read files of the game folder, and what they write
// goes to the standard output.
void OpenFileLibrary(lua_State* state);
