#pragma once

#include "core/script/ScriptFunction.h"
#include "core/script/ScriptLimits.h"
#include "Lib_Base/Inc/Singleton.h"

#include <functional>
#include <memory>
#include <set>

// The scripts of the content, in one Lua state. What they may do is in ScriptLibrary.h. An error in a script is shown
// and changes nothing else; a script that finds no end or fills the memory ends with one. What came from the server or
// another player is never run here, but may be an argument. Logic thread only.
//
// A name leads through tables, as in "PET.GetPetState". Which types pass between C++ and scripts is in ScriptValue.h.
class LuaSystem : public Singleton<LuaSystem>
{
public:
    using ErrorReporter = std::function<void(const std::string& error)>;

    LuaSystem();

    // Errors go to the standard output, and the first ones here, each text once: a script may fail in every frame.
    void SetErrorReporter(ErrorReporter reporter) { Reporter = std::move(reporter); }

    // False after an error.
    bool LoadScript(const std::string& file);
    bool DoString(const std::string& text);

    // Whether it is a script that has led to this call.
    bool IsRunning() const { return Limits.IsRunning(); }

    // Every script that the XML file names, in its order; both lie in the folder.
    void RunScriptList(const std::string& folder, const std::string& file);

    // Lets scripts call the function, a lambda without captures. Scripts are careless: what they pass too much is left
    // out, and when something is missing or of another kind, nothing happens and they get nil. A std::optional takes it
    // for none. With a receiver, the first parameter is what that function returns; a std::optional without a value is
    // like something missing.
    template <auto Receiver = nullptr, typename Function>
    void Bind(std::string_view name, Function)
    {
        AddFunction(name, ScriptFunction<Receiver, Function>::Call);
    }

    // Calls a function of the scripts. Answers whether it ran without an error or, asked for a type, its result:
    // nothing after an error and for a value of another kind.
    template <typename Result = void, typename... Arguments>
    auto Call(std::string_view name, const Arguments&... arguments)
    {
        constexpr bool hasResult = !std::is_void_v<Result>;
        auto call = [&](lua_State* state)
        {
            PushScriptFunction(state, name);
            ReserveScriptStack(state, sizeof...(Arguments));
            (ScriptValue<std::decay_t<Arguments>>::Push(state, arguments), ...);
            lua_call(state, sizeof...(Arguments), hasResult);
        };
        if constexpr (hasResult)
        {
            return Read<Result>(call);
        }
        else
        {
            return Run(std::ref(call));
        }
    }

    // Whether scripts can call it. No error without its table.
    bool HasFunction(std::string_view name);

    // Reads a global or a field of a table: nothing when it is missing or of another kind. Without the global or the
    // table it is an error, too.
    template <typename Value>
    auto GetGlobal(std::string_view name)
    {
        return Read<Value>([&](lua_State* state) { PushScriptGlobal(state, name); });
    }

private:
    // Runs it like a function that a script calls.
    bool Run(std::function<void(lua_State* state)> body, const std::string& errorTitle = "");

    template <typename Value, typename Push>
    auto Read(Push push)
    {
        decltype(ScriptValue<Value>::Read(nullptr, 0)) value;
        auto read = [&](lua_State* state)
        {
            push(state);
            value = ScriptValue<Value>::Read(state, -1);
        };
        Run(std::ref(read));
        return value;
    }

    void AddFunction(std::string_view name, lua_CFunction function);

    struct Closer
    {
        void operator()(lua_State* state) const { lua_close(state); }
    };
    ScriptLimits Limits;
    std::unique_ptr<lua_State, Closer> State;
    int BodyRunner; // in Lua's registry

    ErrorReporter Reporter;
    std::set<std::string> Reported;
};
