/*
 * Sets up the Lua environment of the scripts. OpenScriptLibrary opens the standard libraries,
 * replaces or wraps functions that load files or may work long without Lua instructions, and
 * lastly runs the Environment chunk, which swaps "os" and "debug" for reduced tables. A wrapper
 * keeps the original as its first upvalue and goes on to it through CallOriginal, with
 * ScriptLimits asked before or after. Scripts are loaded through PushScript, whose failures
 * FinishLoad turns into nil and a message.
 */
#include "core/script/ScriptLibrary.h"

#include "core/script/ScriptFiles.h"
#include "core/script/ScriptLimits.h"
#include "core/script/ScriptStrings.h"
#include "Lib_Base/Inc/Output.h"
#include "platform/Clock.h"
#include "platform/Files.h"

#include <algorithm>
#include <climits>
#include <cmath>

namespace
{
// What takes the place of functions that are not for scripts fails as Lua's own do when a file is missing.
constexpr std::string_view Environment = R"lua(
local getTime = ...
local date, time = os.date, os.time

local function refuse()
    return nil, "not for scripts"
end

local function replace(name, library)
    _G[name] = library
    package.loaded[name] = library
end

replace("debug", {traceback = debug.traceback})
replace("os", {clock = os.clock, difftime = os.difftime,
               date = function(format, at) return date(format or "%c", at or getTime()) end,
               time = function(parts) return parts and time(parts) or getTime() end,
               execute = refuse, exit = refuse, getenv = refuse, remove = refuse, rename = refuse,
               setlocale = refuse, tmpname = refuse})
newproxy = nil -- makes objects whose "__gc" runs without the limits

function collectgarbage(option) -- a whole collection is felt as a jerk
    return option == "count" and gcinfo() or 0
end

function load(read, name)
    local pieces = {}
    for piece in read do
        if piece == "" then
            break
        end
        pieces[#pieces + 1] = piece
    end
    return loadstring(table.concat(pieces), name or "=(load)")
end

function dofile(file)
    return assert(loadfile(file))()
end

package.loadlib = refuse
package.cpath = ""
package.path = "./?.lua"
package.loaders = {package.loaders[1], function(name)
    local problems = ""
    for place in package.path:gmatch("[^;]+") do
        local script, problem = loadfile((place:gsub("%?", (name:gsub("%.", "/")))))
        if script then
            return script
        end
        problems = problems .. "\n\t" .. problem
    end
    return problems
end}
)lua";

// Looks up the global tostring for each value, so one that a script has replaced is heeded. If it
// answers no text, the value prints as nothing.
int Print(lua_State* state)
{
    std::string line;
    for (int i = 1, count = lua_gettop(state); i <= count; ++i)
    {
        lua_getglobal(state, "tostring");
        lua_pushvalue(state, i);
        lua_call(state, 1, 1);
        const char* text = lua_tostring(state, -1);
        line += i > 1 ? "\t" : "";
        line += text ? text : "";
        lua_pop(state, 1);
    }
    PrintLine("%s", line.c_str());
    return 0;
}

// Gives os.time and os.date their time when the script names none.
int GetTime(lua_State* state)
{
    lua_pushnumber(state, lua_Number(Clock::CalendarSeconds()));
    return 1;
}

int FinishLoad(lua_State* state, bool isLoaded)
{
    if (isLoaded)
    {
        return 1;
    }
    // Loading may have failed only because the time ran out, as Allocate() then refuses memory.
    // That error has to go on and must not become a mere result.
    ScriptLimits::Check(state);
    lua_pushnil(state);
    // Puts the nil below the error text, which was on top already.
    lua_insert(state, -2);
    return 2;
}

int LoadString(lua_State* state)
{
    size_t size = 0;
    const char* text = luaL_checklstring(state, 1, &size);
    // Without a second argument the text of the script serves as its name.
    return FinishLoad(state, PushScript(state, {text, size}, luaL_optstring(state, 2, text)));
}

int LoadFile(lua_State* state)
{
    return FinishLoad(state, PushScriptFile(state, luaL_checkstring(state, 1)));
}

// Calls what the library had under this name.
int CallOriginal(lua_State* state)
{
    return lua_tocfunction(state, lua_upvalueindex(1))(state);
}

// For those that answer false after an error. The one for too much time goes on to the host, or the script might go on
// for ever.
int Catch(lua_State* state)
{
    int count = CallOriginal(state);
    // The first of the results, at -count, tells whether the call went well.
    if (!lua_toboolean(state, -count))
    {
        ScriptLimits::Check(state);
    }
    return count;
}

// The hook is off while a function for errors handles one that came from there.
int HandleError(lua_State* state)
{
    // Once the time is up, the message is returned as it came and the script's handler isn't run,
    // since nothing could interrupt it.
    if (!ScriptLimits::IsOver(state))
    {
        lua_pushvalue(state, lua_upvalueindex(1));
        lua_insert(state, 1);
        lua_call(state, 1, 1);
    }
    return 1;
}

int CatchWithHandler(lua_State* state)
{
    luaL_checkany(state, 2);
    lua_settop(state, 2);
    // lua_settop() left the handler on top, so it becomes the upvalue of HandleError, and the
    // closure takes its place as the second argument of the original.
    lua_pushcclosure(state, HandleError, 1);
    return Catch(state);
}

// Those that walk over all places of a list without an instruction of Lua. One with holes may claim billions.
int WalkList(lua_State* state)
{
    constexpr double most = 1 << 20; // more do not fit into the memory
    luaL_checktype(state, 1, LUA_TTABLE);
    size_t length = lua_objlen(state, 1);
    // With three arguments, table.insert has a place in the second. Lua shifts everything from
    // there to the end, so insert(t, -2000000000, x) would walk two billion places even in an
    // empty list.
    bool isInsertion = lua_gettop(state) > 2;
    if (length > most || (isInsertion && std::abs(lua_tonumber(state, 2)) > most))
    {
        return luaL_error(state, "too long a list");
    }
    ScriptLimits::Spend(state, length);
    return CallOriginal(state);
}

// Lua's own counts the places in an int, which overflows when they lie far apart, and then the stack does.
int Unpack(lua_State* state)
{
    luaL_checktype(state, 1, LUA_TTABLE);
    auto getPlace = [&](int index, lua_Integer otherwise)
    { return std::clamp<lua_Integer>(luaL_optinteger(state, index, otherwise), INT_MIN, INT_MAX); };
    lua_Integer first = getPlace(2, 1);
    lua_Integer last = getPlace(3, lua_objlen(state, 1));
    // unpack({7, 8, 9}, 2) has first 2 and last 3, which makes 2; a last well before the first
    // makes 0. From INT_MIN to INT_MAX there are 2^32 places, which are cut to INT_MAX and then
    // refused by luaL_checkstack().
    int count = int(std::clamp<lua_Integer>(last - first + 1, 0, INT_MAX));
    luaL_checkstack(state, count, "too many results to unpack");
    for (int i = 0; i < count; ++i)
    {
        lua_rawgeti(state, 1, int(first + i));
    }
    return count;
}

// Stands in for the comparison built into Lua's sort, which runs no instructions for plain values.
// This way each one costs a step.
int IsLess(lua_State* state)
{
    ScriptLimits::Spend(state, 1);
    lua_pushboolean(state, lua_lessthan(state, 1, 2));
    return 1;
}

int Sort(lua_State* state)
{
    if (lua_isnoneornil(state, 2))
    {
        // Drops a nil in the second place, so that IsLess comes to stand there.
        lua_settop(state, 1);
        lua_pushcfunction(state, IsLess);
    }
    return WalkList(state);
}

// Puts the wrapper in place of a library's function, which becomes its upvalue. "_G" works as a
// library, because the table of globals holds itself under that name.
void Wrap(lua_State* state, const char* library, const char* name, lua_CFunction wrapper)
{
    lua_getglobal(state, library);
    lua_getfield(state, -1, name);
    lua_pushcclosure(state, wrapper, 1);
    lua_setfield(state, -2, name);
    lua_pop(state, 1);
}
}

void OpenScriptLibrary(lua_State* state)
{
    // Has to come first: Wrap looks up what this opens, and it would overwrite print and the
    // others if they were registered earlier.
    luaL_openlibs(state);
    MendStringLibrary(state);
    lua_register(state, "print", Print);
    lua_register(state, "loadstring", LoadString);
    lua_register(state, "loadfile", LoadFile);
    lua_register(state, "unpack", Unpack);
    Wrap(state, "_G", "pcall", Catch);
    Wrap(state, "_G", "xpcall", CatchWithHandler);
    Wrap(state, "coroutine", "resume", Catch);
    Wrap(state, "table", "foreachi", WalkList);
    Wrap(state, "table", "insert", WalkList);
    Wrap(state, "table", "remove", WalkList);
    Wrap(state, "table", "sort", Sort);
    OpenFileLibrary(state);
    PushScript(state, Environment, "=environment");
    lua_pushcfunction(state, GetTime);
    lua_call(state, 1, 0);
}

bool PushScript(lua_State* state, std::string_view text, const char* name)
{
    // Parsing runs no Lua instructions, so it is charged by the byte beforehand.
    ScriptLimits::Spend(state, text.size());
    if (text.starts_with(LUA_SIGNATURE[0]))
    {
        lua_pushliteral(state, "a compiled script");
        return false;
    }
    return luaL_loadbuffer(state, text.data(), text.size(), name) == 0;
}

bool PushScriptFile(lua_State* state, std::string_view file)
{
    auto place = Files::Find(file);
    auto text = Files::ReadText(file);
    if (!place || !text)
    {
        // A view need not end with a zero, so a string is made of it for "%s".
        lua_pushfstring(state, "cannot open %s", std::string(file).c_str());
        return false;
    }
    // The "@" tells Lua that the name is a file's, for its error messages.
    return PushScript(state, *text, ("@" + place->string()).c_str());
}
