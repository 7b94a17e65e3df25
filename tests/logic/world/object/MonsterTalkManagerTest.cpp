/*
 * Writes a table of monster talk, loads it and asks for its lines through the Lua functions, as
 * scripts do. A line is found by monster type, event and number, or drawn at random from those of
 * an event. What is missing has to come back as an empty string and not as an error.
 */
#include "core/config/ClientConfig.h"
#include "core/script/LuaSystem.h"
#include "logic/world/object/MonsterTalkManager.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>
#include <set>

TEST(MonsterTalkManagerTest, ScriptsLetMonstersSpeak)
{
    const GameFolder folder;
    folder.Write(ClientConfig::Instance().GetLocalizationPath() + "Text/MonsterTalk.xml",
                 "<Talk><Monster MonsterTypeID='7'><OnDead><Line ID='1' Content='Ow'/><Line ID='30' Content='哎'/>"
                 "<Line Content='no number'/><Line ID='4'/></OnDead><OnHoliday><Line ID='1' Content='?'/></OnHoliday>"
                 "</Monster><Monster><OnDead><Line ID='1' Content='nobody'/></OnDead></Monster></Talk>");
    // The table must be in the folder before SetUp.
    MonsterTalkManager::BeginAnew().SetUp();
    auto say = [](const char* function, auto... what)
    { return LuaSystem::Instance().Call<std::string>(std::string("MonsterTalkAPI.") + function, what...); };
    constexpr int dead = 1, appears = 2;
    EXPECT_EQ(say("getMonsterTalk", 7, dead, 30), "哎");
    EXPECT_EQ(say("getMonsterTalk", 7, dead, 4), "");
    EXPECT_EQ(say("getMonsterTalk", 7, appears, 1), "");
    EXPECT_EQ(say("getRandomMonsterTalk", 7, appears), "");
    // The monster without an id in the table must not become type 0.
    EXPECT_EQ(say("getRandomMonsterTalk", 0, dead), "");
    std::set<std::string> heard;
    for (int i = 0; i < 100; ++i)
    {
        // A call that fails gives no value. It then enters the set as "nil" and makes the
        // comparison below fail.
        heard.insert(say("getRandomMonsterTalk", 7, dead).value_or("nil"));
    }
    EXPECT_EQ(heard, (std::set<std::string>{"Ow", "哎"}));
}
