#include "core/script/LuaSystem.h"

#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/Output.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "platform/Files.h"

namespace
{
// A script may have changed how a table answers, so that reading it runs code.
int ReadField(lua_State* state)
{
    lua_gettable(state, 1);
    return 1;
}

// An error outside of a protected call is a fault of the game, and gets a crash report.
int Panic(lua_State* state)
{
    LogSys("lua panic: %s", lua_tostring(state, -1));
    abort();
}
}

LuaSystem::LuaSystem() : State(lua_newstate(ScriptLimits::Allocate, &Limits))
{
    if (!State)
    {
        throw std::bad_alloc();
    }
    lua_atpanic(State.get(), Panic);
    luaL_openlibs(State.get());
}

bool LuaSystem::LoadScript(const std::string& file)
{
    auto place = Files::Find(file);
    auto text = Files::ReadText(file);
    if (!place || !text)
    {
        std::string error = "cannot open " + file;
        PrintLine("%s", error.c_str());
        Report(error);
        return false;
    }
    bool good = Run(*text, "@" + place->string(), file + "\n");
    if (good)
    {
        PrintLine("Load Script %s ", file.c_str());
    }
    return good;
}

bool LuaSystem::DoString(const std::string& text)
{
    return Run(text, text, "");
}

bool LuaSystem::Run(std::string_view text, const std::string& name, const std::string& errorTitle)
{
    std::string error;
    if (text.starts_with(LUA_SIGNATURE[0])) // Lua does not check compiled scripts, and damaged ones crash it
    {
        error = errorTitle + "a compiled script";
    }
    else if (luaL_loadbuffer(State.get(), text.data(), text.size(), name.c_str()) != 0)
    {
        error = TakeError();
    }
    else if (Limits.Call(State.get(), 0, 0) != 0)
    {
        error = errorTitle + TakeError();
    }
    else
    {
        return true;
    }
    PrintLine("%s", error.c_str());
    Report(error);
    return false;
}

void LuaSystem::RunScriptList(const std::string& folder, const std::string& file)
{
    XMLBase list;
    if (!list.Load(folder + file))
    {
        return;
    }
    for (XMLRow script : list.GetRows())
    {
        std::string path;
        if (script.Read("path", path))
        {
            LoadScript(folder + path);
        }
    }
}

void LuaSystem::GetGlobal(const std::string& name)
{
    PushField(LUA_GLOBALSINDEX, name);
    if (lua_isnil(State.get(), -1))
    {
        Report("GetGlobal: '" + name + "' is nil \n");
    }
}

void LuaSystem::GetTable(const std::string& key)
{
    lua_State* state = State.get();
    if (!lua_istable(state, -1))
    {
        Report("GetTable '" + key + "' is nil \n");
        return;
    }
    PushField(-1, key);
    switch (lua_type(state, -1))
    {
    case LUA_TBOOLEAN: break;
    case LUA_TNUMBER: LastNumber = lua_tonumber(state, -1); break;
    case LUA_TSTRING: LastString = lua_tostring(state, -1); break;
    default: return;
    }
    Pop();
}

// Nil, and a report, when the table raises an error.
void LuaSystem::PushField(int table, const std::string& key)
{
    lua_State* state = State.get();
    luaL_checkstack(state, 3, "values that nobody took off");
    lua_pushvalue(state, table);
    lua_pushcfunction(state, ReadField);
    lua_insert(state, -2);
    lua_pushlstring(state, key.data(), key.size());
    if (Limits.Call(state, 2, 1) != 0)
    {
        Report(TakeError());
        lua_pushnil(state);
    }
}

std::string LuaSystem::TakeError()
{
    const char* text = lua_tostring(State.get(), -1);
    std::string error = text ? text : "an error without a text";
    Pop();
    return error;
}

void LuaSystem::Report(const std::string& error)
{
    if (Reporter && Reported.insert(error).second)
    {
        Reporter(error);
    }
}
