#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Output.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
class LuaSystemTest : public testing::Test
{
protected:
    LuaSystemTest()
    {
        Lua.SetErrorReporter([this](const std::string& error) { Errors.push_back(error); });
    }

    int CountValues() { return lua_gettop(Lua.GetLuaState()); }

    GameFolder Folder;
    LuaSystem& Lua = LuaSystem::Instance();
    std::vector<std::string> Errors;
};
}

TEST_F(LuaSystemTest, AnErrorIsShownAndTheOtherScriptsRun)
{
    Folder.Write("L/List.xml", "<S><S path='First.lua'/><S path='syntax.lua'/><S/><S path='Run.lua'/>"
                               "<S path='Object.lua'/><S path='../Outside.lua'/><S path='last.lua'/></S>");
    Folder.Write("L/first.lua", "Count = 1");
    Folder.Write("L/Syntax.lua", "Count = = 2");
    Folder.Write("L/Run.lua", "Count = Count + 1\nlocal x = nothing.field\nCount = 100");
    Folder.Write("L/Object.lua", "error({})");
    Folder.Write("Outside.lua", "Count = 100");
    Folder.Write("L/Last.lua", "Count = Count + 1");
    Lua.RunScriptList("L/", "List.xml");

    ASSERT_EQ(Errors.size(), 4u);
    EXPECT_NE(Errors[0].find("Syntax.lua:1: unexpected symbol near '='"), std::string::npos) << Errors[0];
    EXPECT_TRUE(Errors[1].starts_with("L/Run.lua\n")) << Errors[1];
    EXPECT_NE(Errors[1].find("Run.lua:2: attempt to index global 'nothing'"), std::string::npos) << Errors[1];
    EXPECT_EQ(CountValues(), 0);
    Lua.GetGlobal("Count");
    EXPECT_STREQ(Lua.ToString(-1), "3");

    testing::internal::CaptureStdout();
    FlushOutput();
    std::string output = testing::internal::GetCapturedStdout();
    EXPECT_TRUE(output.starts_with("Load Script L/First.lua \n")) << output;
    EXPECT_NE(output.find(Errors[0]), std::string::npos) << output;
}

TEST_F(LuaSystemTest, NoScriptTakesTheGameWithIt)
{
    const std::string scripts[] = {
        "while true do end",
        "while true do pcall(function() while true do end end) end",
        "while true do coroutine.resume(coroutine.create(function() while true do end end)) end",
        "local text = 'x' while true do text = text .. text end",
        "\x1bLuaQ",
    };
    for (const std::string& script : scripts)
    {
        EXPECT_FALSE(Lua.DoString(script)) << script;
        EXPECT_TRUE(Lua.DoString("local sum = 0 for i = 1, 1000 do sum = sum + i end")) << script;
    }
}

TEST_F(LuaSystemTest, ACoroutineGoesOnFromCallToCall)
{
    ASSERT_TRUE(Lua.DoString("Go = coroutine.wrap(function() while true do for i = 1, 10000000 do end "
                             "coroutine.yield() end end)"));
    for (int i = 0; i < 6; ++i)
    {
        EXPECT_TRUE(Lua.DoString("Go()")) << i;
    }
}

TEST_F(LuaSystemTest, ReadsTablesAndTablesInThem)
{
    ASSERT_TRUE(Lua.DoString("Font = {size = 12.5, name = 'Song', bold = true, color = {r = 7}}"
                             "Broken = setmetatable({}, {__index = function() error('no field') end})"));
    Lua.GetGlobal("Font");
    Lua.GetTable("size");
    Lua.GetTable("name");
    Lua.GetTable("bold");
    EXPECT_EQ(CountValues(), 1);
    EXPECT_EQ(Lua.GetNumber(), 12.5);
    EXPECT_EQ(Lua.GetString(), "Song");
    Lua.GetTable("color");
    EXPECT_EQ(CountValues(), 2);
    Lua.GetTable("r");
    EXPECT_EQ(Lua.GetNumber(), 7);
    Lua.Pop();
    Lua.Pop();
    EXPECT_TRUE(Errors.empty());

    Lua.GetGlobal("Missing");
    Lua.GetTable("size");
    Lua.Pop();
    Lua.GetGlobal("Broken");
    for (int i = 0; i < 1000; ++i)
    {
        Lua.GetTable("size");
        Lua.Pop();
    }
    Lua.GetTable("size");
    EXPECT_EQ(CountValues(), 2); // the table and nil
    ASSERT_EQ(Errors.size(), 3u);
    EXPECT_EQ(Errors[0], "GetGlobal: 'Missing' is nil \n");
    EXPECT_EQ(Errors[1], "GetTable 'size' is nil \n");
    EXPECT_NE(Errors[2].find("no field"), std::string::npos);
}
