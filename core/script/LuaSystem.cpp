#include "core/script/LuaSystem.h"

#include "core/script/ScriptLibrary.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/Output.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "platform/Text.h"

namespace
{
constexpr size_t MostReports = 20;

int RunBody(lua_State* state)
{
    auto& body = *static_cast<std::function<void(lua_State*)>*>(lua_touserdata(state, 1));
    lua_settop(state, 0);
    body(state);
    return 0;
}

// Pushes the table that the name leads to, and its key there.
void PushPlace(lua_State* state, std::string_view name)
{
    const size_t tableSize = name.rfind('.');
    PushScriptTable(state, name.substr(0, tableSize == name.npos ? 0 : tableSize));
    const std::string_view key = name.substr(tableSize + 1);
    lua_pushlstring(state, key.data(), key.size());
}

// An error outside of a protected call is a fault of the game, and gets a crash report.
int Panic(lua_State* state)
{
    LogSys("lua panic: %s", lua_tostring(state, -1));
    abort();
}
}

LuaSystem::LuaSystem() : State(Limits.Open())
{
    if (!State)
    {
        throw std::bad_alloc();
    }
    lua_atpanic(State.get(), Panic);
    OpenScriptLibrary(State.get());
    lua_pushcfunction(State.get(), RunBody);
    BodyRunner = luaL_ref(State.get(), LUA_REGISTRYINDEX);
    // For the texts of scripts that are written in the system code page: they may stand in tables that a script fills
    // while it is loaded.
    Bind("LUA_TOOL.ANSIToUTF8", [](const std::string& text) { return AnsiToUtf8(text); });
    Bind("LUA_TOOL.UTF8ToANSI", [](const std::string& text) { return Utf8ToAnsi(text); });
}

bool LuaSystem::LoadScript(const std::string& file)
{
    std::string title; // an error of the compiler names the file by itself
    auto run = [&](lua_State* state)
    {
        if (!PushScriptFile(state, file))
        {
            lua_error(state);
        }
        title = file + "\n";
        lua_call(state, 0, 0);
    };
    bool good = Run(std::ref(run), title);
    if (good)
    {
        PrintLine("Load Script %s ", file.c_str());
    }
    return good;
}

bool LuaSystem::DoString(const std::string& text)
{
    auto run = [&](lua_State* state)
    {
        if (!PushScript(state, text, text.c_str()))
        {
            lua_error(state);
        }
        lua_call(state, 0, 0);
    };
    return Run(std::ref(run));
}

void LuaSystem::RunScriptList(const std::string& folder, const std::string& file)
{
    XMLBase list;
    if (!list.Load(folder + file))
    {
        return;
    }
    Limits.Renew();
    for (XMLRow script : list.GetRows())
    {
        std::string path;
        if (script.Read("path", path))
        {
            LoadScript(folder + path);
        }
    }
}

// The caller may be a function that a script has called, and no error of Lua may leave through the game. So nothing
// that needs memory happens outside of the protected call.
bool LuaSystem::Run(std::function<void(lua_State* state)> body, const std::string& errorTitle)
{
    lua_State* state = State.get();
    if (ScriptLimits::IsOver(state))
    {
        return false;
    }
    lua_rawgeti(state, LUA_REGISTRYINDEX, BodyRunner);
    lua_pushlightuserdata(state, &body);
    if (Limits.Call(state, 1, 0) == 0)
    {
        return true;
    }
    bool hasText = lua_type(state, -1) == LUA_TSTRING;
    std::string error = errorTitle + (hasText ? lua_tostring(state, -1) : "an error without a text");
    lua_pop(state, 1);
    PrintLine("lua error: %s", error.c_str()); // a format of its own: what scripts print does not hide it
    if (Reporter && Reported.size() < MostReports && Reported.insert(error).second)
    {
        Reporter(error);
    }
    return false;
}

void LuaSystem::AddFunction(std::string_view name, lua_CFunction function)
{
    lua_State* state = State.get();
    PushPlace(state, name);
    lua_pushvalue(state, -2);
    lua_pushcclosure(state, function, 1);
    lua_rawset(state, -3);
    lua_pop(state, 1);
}

bool LuaSystem::HasFunction(std::string_view name)
{
    bool isFunction = false;
    const auto look = [&](lua_State* state)
    {
        PushPlace(state, name);
        lua_rawget(state, -2);
        isFunction = lua_isfunction(state, -1);
    };
    return Run(look) && isFunction;
}
