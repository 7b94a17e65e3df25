#include "core/script/LuaSystem.h"

#include <gtest/gtest.h>
#include <lua.hpp>

namespace
{
// What find, match, gsub and gmatch say about each text and pattern, as one text.
constexpr char Script[] = R"lua(
local texts = {"", "aab", "key = value; other=3", "f(a(b)c) (", "THE (quick) fox", "a\0b]-^", "|cFF00FF00name"}
local patterns = {"", "a", "a*", "a+b", "a-b", "a?a?b", "^a", "^", "b$", "$", ".", ".-", "(.)(.)", "(%w+)%s*=%s*(%w+)",
    "%b()", "%f[%a]%a+", "%f[%z]", "()b()", "(a)%1", "[a-c]+", "[^%s]+", "[]%-^]", "[%a-]", "%S+", "%z", "^|c(%x+)(.*)$",
    "(", "%", "[a", "%f", "%1", ")", "(()", "%b(", "(a*(.)%w(%s*))"}
local results = {}
local function note(text, pattern, ...)
    for i = 1, select("#", ...) do
        results[#results + 1] = tostring((select(i, ...)))
    end
    results[#results + 1] = text .. " / " .. pattern .. "\n"
end
for _, text in ipairs(texts) do
    for _, pattern in ipairs(patterns) do
        note(text, pattern, pcall(string.find, text, pattern))
        note(text, pattern, pcall(string.find, text, pattern, -4, true))
        note(text, pattern, pcall(string.match, text, pattern, 2))
        note(text, pattern, pcall(string.gsub, text, pattern, "<%0%1>"))
        note(text, pattern, pcall(string.gsub, text, pattern, {a = "A", b = false}, 2))
        note(text, pattern, pcall(string.gsub, text, pattern, function(...) note(text, pattern, ...) end))
        note(text, pattern, pcall(function()
            for first, second in string.gmatch(text, pattern) do
                note(text, pattern, first, second)
            end
        end))
    end
end
Result = table.concat(results, " "))lua";
}

TEST(ScriptPatternTest, MatchesWhatLuaMatches)
{
    std::unique_ptr<lua_State, decltype(&lua_close)> plain(luaL_newstate(), lua_close);
    luaL_openlibs(plain.get());
    ASSERT_EQ(luaL_dostring(plain.get(), Script), 0) << lua_tostring(plain.get(), -1);
    lua_getglobal(plain.get(), "Result");

    LuaSystem lua;
    ASSERT_TRUE(lua.DoString(Script));
    EXPECT_EQ(lua.GetGlobal<std::string>("Result"), ScriptValue<std::string>::Read(plain.get(), -1));
}
