#pragma once

#include "core/script/ScriptLimits.h"
#include "Lib_Base/Inc/Singleton.h"

#include <functional>
#include <lua.hpp>
#include <memory>
#include <set>
#include <string>

// The scripts of the content: one Lua state with all of its standard libraries. They may do what the game may do, so
// nothing that came from a server is ever run here. An error in a script is shown and changes nothing else; a script
// that finds no end or fills the memory ends with one. Logic thread only.
class LuaSystem : public Singleton<LuaSystem>
{
public:
    using ErrorReporter = std::function<void(const std::string& error)>;

    LuaSystem();

    // For the tables of functions that scripts call. Inside them no exception may reach Lua, and no error of Lua may
    // arise while an object with a destructor lives.
    lua_State* GetLuaState() { return State.get(); }

    // Errors go to the standard output, and each text once to this one: a script may fail in every frame.
    void SetErrorReporter(ErrorReporter reporter) { Reporter = std::move(reporter); }

    // False after an error.
    bool LoadScript(const std::string& file);
    bool DoString(const std::string& text);

    // Every script that the XML file names, in its order; both lie in the folder.
    void RunScriptList(const std::string& folder, const std::string& file);

    // Pushes the value; nil, and an error, when there is none.
    void GetGlobal(const std::string& name);
    // Reads a field of the table on top. A text or number is kept for the two below, and a boolean is dropped; anything
    // else is pushed, such as a table in the table.
    void GetTable(const std::string& key);
    const std::string& GetString() const { return LastString; }
    double GetNumber() const { return LastNumber; }

    void Pop() { lua_pop(State.get(), 1); }
    bool IsString(int index) { return lua_isstring(State.get(), index); } // or a number
    const char* ToString(int index) { return lua_tostring(State.get(), index); }

private:
    bool Run(std::string_view text, const std::string& name, const std::string& errorTitle);
    void PushField(int table, const std::string& key);
    std::string TakeError();
    void Report(const std::string& error);

    struct Closer
    {
        void operator()(lua_State* state) const { lua_close(state); }
    };
    ScriptLimits Limits;
    std::unique_ptr<lua_State, Closer> State;

    ErrorReporter Reporter;
    std::set<std::string> Reported;
    std::string LastString;
    double LastNumber = 0;
};
