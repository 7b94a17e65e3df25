/*
 * Turns a captureless function object of the game into a plain function for Lua. Call has Run
 * deduce the parameter types, read the arguments through ScriptValue, call the function and push
 * its result. A Receiver, when there is one, supplies the first parameter. The closure needs the
 * table that holds the function as its first upvalue, since Run recognises a call with a colon by
 * it.
 */
#pragma once

#include "core/script/ScriptValue.h"

#include <exception>

// What Lua calls for a function of the game. An error of Lua is an exception, too, and passes through as one.
template <auto Receiver, typename Function>
class ScriptFunction
{
    static_assert(std::is_empty_v<Function>, "scripts may outlive what it captures");

public:
    static int Call(lua_State* state)
    {
        try
        {
            // The pointer is never called; it only lets the compiler deduce the result and the
            // parameters.
            return Run(state, &Function::operator());
        }
        catch (const std::exception& error)
        {
            return luaL_error(state, "%s", error.what());
        }
    }

private:
    static constexpr size_t ReceiverCount = !std::is_null_pointer_v<decltype(Receiver)>;

    template <typename Result, typename... Parameters>
    static int Run(lua_State* state, Result (Function::*)(Parameters...) const)
    {
        return Run<Result, Parameters...>(state, std::index_sequence_for<Parameters...>());
    }

    template <typename Result, typename... Parameters, size_t... Places>
    static int Run(lua_State* state, std::index_sequence<Places...>)
    {
        // The functions of a table may be called with a colon as well.
        bool isSelfFirst = lua_istable(state, 1) && lua_rawequal(state, 1, lua_upvalueindex(1));
        // Where the parameter of place 0 would stand. With a Receiver, t.f(5) gives 1 + 0 - 1 = 0,
        // so place 1 reads argument 1; t:f(5) gives 1, so it reads argument 2.
        [[maybe_unused]] int first = 1 + isSelfFirst - int(ReceiverCount);
        std::tuple arguments{GetArgument<Places, std::decay_t<Parameters>>(state, first)...};
        // One argument that can't be read is enough: the function isn't called, and the script
        // gets nil.
        if (!(std::get<Places>(arguments) && ...))
        {
            lua_pushnil(state);
            return 1;
        }
        if constexpr (std::is_void_v<Result>)
        {
            Function()(*std::get<Places>(std::move(arguments))...);
            return 0;
        }
        else
        {
            // Counted, because the number of values is left to ScriptValue.
            int before = lua_gettop(state);
            ScriptValue<std::decay_t<Result>>::Push(state, Function()(*std::get<Places>(std::move(arguments))...));
            return lua_gettop(state) - before;
        }
    }

    template <size_t Place, typename Parameter>
    static auto GetArgument(lua_State* state, int first)
    {
        if constexpr (Place < ReceiverCount)
        {
            return std::optional<Parameter>(Receiver());
        }
        else
        {
            return ScriptValue<Parameter>::Read(state, first + int(Place));
        }
    }
};
