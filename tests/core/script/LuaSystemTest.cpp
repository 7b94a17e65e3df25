#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Output.h"
#include "platform/Clock.h"
#include "platform/Files.h"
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
    ~LuaSystemTest() override { LuaSystem::Destroy(); }

    // Of expressions in a script, each as a text.
    void ExpectResults(std::initializer_list<std::pair<std::string, std::string>> cases)
    {
        for (const auto& [call, result] : cases)
        {
            EXPECT_TRUE(Lua.DoString("Result = tostring(" + call + ")")) << call;
            EXPECT_EQ(Lua.GetGlobal<std::string>("Result"), result) << call;
        }
    }

    GameFolder Folder;
    LuaSystem& Lua = LuaSystem::Instance();
    std::vector<std::string> Errors;
};

// A widget as scripts know it.
struct Widget
{
    static constexpr char ScriptName[] = "Widget";
    int Id;
};

Widget GetThis()
{
    return {7};
}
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
    EXPECT_EQ(Lua.GetGlobal<int>("Count"), 3);

    testing::internal::CaptureStdout();
    FlushOutput();
    std::string output = testing::internal::GetCapturedStdout();
    EXPECT_TRUE(output.starts_with("Load Script L/First.lua \n")) << output;
    EXPECT_NE(output.find(Errors[0]), std::string::npos) << output;
}

// Their texts become UTF-8 as soon as they are loaded.
TEST_F(LuaSystemTest, ScriptsMayBeInTheCodePage)
{
    Folder.Write("Names.lua", "-- \xB4\xE5\xD7\xD3\r\nNames = {LUA_TOOL.ANSIToUTF8('\xCC\xFA\xBD\xB3')}\r\n");
    EXPECT_TRUE(Lua.LoadScript("Names.lua"));
    ExpectResults({{"Names[1]", "铁匠"}, {"#LUA_TOOL.UTF8ToANSI(Names[1])", "4"}});
}

TEST_F(LuaSystemTest, NoScriptTakesTheGameWithIt)
{
    const std::string scripts[] = {
        // More memory than there is, at once, and in pieces that Lua's collector leaves lying.
        "local text = 'x' while true do text = text .. text end",
        "local list = {} while true do list[#list + 1] = {} end",
        // Without an end, also for whoever catches the error, gets away from the hook or works without instructions.
        "while true do end",
        "while true do pcall(function() while true do end end) end",
        "function F() while true do coroutine.resume(coroutine.create(F)) end end F()",
        "function F() Again() while true do Again() end end F()",
        "xpcall(function() while true do end end, function() while true do end end)",
        "setmetatable(_G, {__index = function() while true do end end}) print(Missing)",
        "local text = '' while true do text = text .. 'x' end",
        "local list = {} while true do table.insert(list, 1, 0) end",
        "table.insert({}, -2^31 + 2, 1)",
        "local list = {} for i = 1, 1e6 do list[i] = i * 7919 % 1000003 end while true do table.sort(list) end",
        "('a'):rep(40):find(('a*'):rep(20) .. 'b')",
        "('('):rep(1e6):find('%b()')",
        // Lua itself crashes.
        "\x1bLuaQ",
        "('a'):rep(1e6):find(('a?'):rep(1e6))",
        "unpack({}, -2^31, 2^31 - 1)",
        "debug.getinfo(1, '>S')",
        "getmetatable(newproxy(true)).__gc = function() while true do end end",
        "getmetatable(NewWidget()).__gc = function() while true do end end",
    };
    Lua.Bind("Again", [] { LuaSystem::Instance().Call("F"); });
    Lua.Bind("NewWidget", [] { return Widget{1}; });
    for (const std::string& script : scripts)
    {
        EXPECT_FALSE(Lua.DoString(script)) << script;
        EXPECT_TRUE(Lua.DoString("setmetatable(_G, nil) local list = {} for i = 1, 1000 do list[i] = {} end"))
            << script;
    }
}

TEST_F(LuaSystemTest, ACoroutineGoesOnFromCallToCall)
{
    Lua.Bind("Call", [](const std::string& name) { return LuaSystem::Instance().Call<int>(name); });
    ASSERT_TRUE(Lua.DoString("Sum = 0 function Two() return 2 end Go = coroutine.wrap(function() while true do "
                             "for i = 1, 10000000 do end Sum = Sum + Call('Two') coroutine.yield() end end)"));
    for (int i = 0; i < 6; ++i)
    {
        EXPECT_TRUE(Lua.Call("Go")) << i;
    }
    EXPECT_EQ(Lua.GetGlobal<int>("Sum"), 12);
}

TEST_F(LuaSystemTest, CarelessCallsOfTheGameAreHarmless)
{
    Lua.Bind("Pet.Add", [](int a, std::optional<double> b) { return a + b.value_or(0.5); });
    Lua.Bind("Pet.Low", [](uint8_t number) { return number; });
    Lua.Bind("Pet.Show", [](bool visible) { return visible ? u"\u732b" : u"-"; });
    Lua.Bind("Pet.Length", [](std::u16string_view name) { return name.size(); });
    Lua.Bind("Pet.Find", [](const std::variant<int, std::string>& key) { return key.index(); });
    Lua.Bind("Pet.Count", [](const std::vector<uint32_t>& list) { return list.size(); });
    Lua.Bind("Pet.Names", [] { return std::map<int, std::string>{{3, "three"}}; });
    Lua.Bind("Pet.GetPosition", [] { return std::tuple(3, 4.5); });
    Lua.Bind("Pet.Fail", [](int index) { return std::vector<int>().at(index); });
    auto getId = [](Widget widget, std::optional<int> more) { return widget.Id + more.value_or(0); };
    Lua.Bind("Widget.ID", getId);
    Lua.Bind<GetThis>("this.ID", getId);
    Lua.Bind("NewWidget", [](int id) { return Widget{id}; });

    ExpectResults({
        {"Pet.Add(1)", "1.5"},
        {"Pet.Add('1', 2, 'more')", "3"},
        {"Pet:Add(1, 2)", "3"},
        {"Pet.Add()", "nil"},
        {"Pet.Add({})", "nil"},
        {"Pet.Add(0/0)", "nil"},
        {"Pet.Low(-1.9)", "255"},
        {"Pet.Low(256)", "nil"},
        {"Pet.Show(true)", "\u732b"},
        {"Pet.Show(1)", "nil"},
        {"Pet.Length('\u732b')", "1"},
        {"Pet.Find('5')", "0"},
        {"Pet.Find('x')", "1"},
        {"Pet.Count({1, '2', false, 4})", "2"},
        {"Pet.Names()[3]", "three"},
        {"select(2, Pet.GetPosition())", "4.5"},
        {"select('#', pcall(Pet.Fail, 5))", "2"},
        {"NewWidget(5):ID(1)", "6"},
        {"Widget.ID('x')", "nil"},
        {"this.ID(1)", "8"},
        {"this:ID()", "7"},
    });
}

TEST_F(LuaSystemTest, CallsFunctionsOfScripts)
{
    ASSERT_TRUE(Lua.DoString("Talk = {} function Talk.Join(text, list) return text .. table.concat(list, ',') end "
                             "function Talk.GetList() return {1, 2, 'x'} end function Fail() error('broken') end"));
    EXPECT_EQ(Lua.Call<std::string>("Talk.Join", u"\"] \u732b ", std::vector{1, 2}), "\"] \u732b 1,2");
    EXPECT_EQ(Lua.Call<std::vector<int>>("Talk.GetList"), (std::vector{1, 2}));
    EXPECT_EQ(Lua.Call<int>("Talk.Join", "x", std::vector<int>()), std::nullopt);
    EXPECT_TRUE(Lua.Call("Talk.GetList"));
    EXPECT_TRUE(Errors.empty());

    for (const char* name : {"Fail", "Missing", "Talk.Missing", "Nothing.Talk"})
    {
        EXPECT_FALSE(Lua.Call(name, 1)) << name;
    }
    EXPECT_EQ(Errors.size(), 4u);
}

TEST_F(LuaSystemTest, AMissingFieldIsMissing)
{
    ASSERT_TRUE(
        Lua.DoString("Font = setmetatable({size = 12.5, name = 'Song', color = {r = 7}}, {__index = {flag = 1}})"
                     "Broken = setmetatable({}, {__index = function() error('no field') end})"));
    EXPECT_EQ(Lua.GetGlobal<float>("Font.size"), 12.5f);
    EXPECT_EQ(Lua.GetGlobal<std::string>("Font.name"), "Song");
    EXPECT_EQ(Lua.GetGlobal<int>("Font.color.r"), 7);
    EXPECT_EQ(Lua.GetGlobal<int>("Font.flag"), 1);
    EXPECT_EQ(Lua.GetGlobal<int>("Font.path"), std::nullopt);
    EXPECT_EQ(Lua.GetGlobal<int>("Font.name"), std::nullopt);
    EXPECT_TRUE(Errors.empty());

    EXPECT_EQ(Lua.GetGlobal<int>("Missing"), std::nullopt);
    EXPECT_EQ(Lua.GetGlobal<int>("Font.size.x"), std::nullopt);
    EXPECT_EQ(Lua.GetGlobal<int>("Broken.size"), std::nullopt);
    ASSERT_EQ(Errors.size(), 3u);
    EXPECT_EQ(Errors[0], "GetGlobal: 'Missing' is nil \n");
    EXPECT_EQ(Errors[1], "GetTable 'x' is nil \n");
}

TEST_F(LuaSystemTest, ScriptsLoadOthersFromTheGameFolderOnly)
{
    Folder.Write("Lua/Tools/Text.lua", "return {Name = 'tools'}");
    Folder.Write("Lua/Compiled.lua", "\x1bLuaQ");
    ExpectResults({
        {"dofile('lua\\\\TOOLS/text.lua').Name", "tools"},
        {"require('lua.tools.Text').Name", "tools"},
        {"loadfile('Lua/Tools/Text.lua')().Name", "tools"},
        {"loadfile('Lua/Compiled.lua')", "nil"},
        {"loadstring(string.dump(function() end))", "nil"},
        {"loadfile('Lua/../Lua/Tools/Text.lua')", "nil"},
        {"loadfile('/etc/passwd')", "nil"},
        {"pcall(require, 'missing')", "false"},
        {"os.execute('true')", "nil"},
    });
}

TEST_F(LuaSystemTest, ScriptsReadFilesOfTheGameFolderOnly)
{
    Folder.Write("Text/Words.txt", "12 first\n\nlast");
    ASSERT_TRUE(
        Lua.DoString("function Read(...) return table.concat({io.open('text/WORDS.txt', 'rb'):read(...)}, '|') end "
                     "Lines = '' for line in io.lines('Text/Words.txt') do Lines = Lines .. line .. '/' end "
                     "File = io.open('Text/Words.txt') File:seek('end', -4)"));
    ExpectResults({
        {"Read()", "12 first"},
        {"Read('*n', 3, '*l', '*l', '*a')", "12| fi|rst||last"},
        {"Read('*a', '*l', '*n', 1)", "12 first\n\nlast"},
        {"Lines", "12 first//last/"},
        {"File:read() .. tostring(File:read())", "lastnil"},
        {"File:close() and io.type(File)", "closed file"},
        {"io.open('Text/Words.txt', 'w')", "nil"},
        {"io.open('Text/None.txt')", "nil"},
        {"io.open('Text/../Text/Words.txt')", "nil"},
        {"io.open('/etc/passwd')", "nil"},
        {"io.popen('true')", "nil"},
        {"os.remove('Text/Words.txt')", "nil"},
    });
    EXPECT_TRUE(Files::Find("Text/Words.txt"));

    Clock::SetByHand(1, 86400);
    ExpectResults({{"os.time()", "86400"}, {"os.date('!%Y-%m-%d')", "1970-01-02"}, {"os.date('!%d', 0)", "01"}});
    Clock::RunByItself();
}
