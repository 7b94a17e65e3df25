#pragma once

#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/GameManager.h"

// Lets scripts convert texts between UTF-8, in which all others of their functions have them, and the system code page.
class ScriptTools final : public GameManager, public Singleton<ScriptTools>
{
public:
    void SetUp() override
    {
        LuaSystem& scripts = LuaSystem::Instance();
        scripts.Bind("LUA_TOOL.ANSIToUTF8", [](const std::string& text) { return AnsiToUtf8(text); });
        scripts.Bind("LUA_TOOL.UTF8ToANSI", [](const std::string& text) { return Utf8ToAnsi(text); });
    }
};
