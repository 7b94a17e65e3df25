/*
 * Runs Lua expressions in a world that has been entered and compares what each gives, turned into
 * text, with the expected answer. The globals Wolf and Potion are set once and used by later
 * expressions. Each answer comes back through the global Answer.
 */
#include "core/script/LuaSystem.h"
#include "logic/thing/ThingContainers.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/server/Field.h"
#include "tests/UILogic/InterfaceGame.h"

using ScriptTablesTest = InterfaceGame;

// A script that asks for nonsense gets nil.
TEST_F(ScriptTablesTest, ScriptsLearnAboutTheWorld)
{
    EnterWorld();
    // Things arrive while frames run, and scripts that look for them earlier would find empty
    // slots.
    PlayUntil([] { return FindThing({ContainerType::NormalBag, 0}) && FindThing({ContainerType::Worn, 0}); });
    LuaSystem& scripts = LuaSystem::Instance();
    const uint32_t mei = GameObjectManager::Instance().FindProxyPlayerByName(u"Mei")->GetId();
    scripts.DoString("Wolf = 3001 Potion = ThingScriptList.GetThingFromTC(1, 0)");
    // The order matters: the state of Potion is read as 0, then set to 21 and read as 21. The
    // length of 2 in the second case shows that the text was really converted, as the character
    // takes three bytes in UTF-8.
    const std::pair<const char*, std::string> cases[] = {
        {"LUA_TOOL.ANSIToUTF8(LUA_TOOL.UTF8ToANSI('云'))", "云"},
        {"#LUA_TOOL.UTF8ToANSI('云')", "2"},
        {"LUA_TOOL.UTF8ToANSI({})", "nil"},
        {"Common.GetProxyPlayerIDByName('Mei')", std::to_string(mei)},
        {"Common.GetProxyPlayerIDByName('Nobody')", "nil"},
        {"Common.ShowSuspend('?', 5)", "nil"},
        {"Status.GetStatusName(1)", "Poison"},
        {"Status.GetStatusName(999)", "nil"},
        {"GameObject.GetMonsterNameByID(Wolf)", "Young wolf"},
        {"GameObject.GetMonsterNameByID(0)", "nil"},
        {"GameObject.GetMonsterNameByLocKey(GameObject.GetMonsterLocKeyByType(1))", "Young wolf"},
        {"GameObject.GetMonsterLocKeyByType(999)", "nil"},
        {"ThingScriptList.GetThingID(Potion)", "8001"},
        {"ThingScriptList.GetThingID(0)", "0"},
        {"ThingScriptList.GetThingID('?')", "nil"},
        {"ThingScriptList.GetThingFromTC(1, 44)", "0"},
        {"ThingScriptList.GetThingFromTC(7, 0)", "0"},
        {"ThingScriptList.GetThingFromTC(257, 0)", "nil"},
        {"ThingScriptList.GetThingNameByID(8001)", "Healing potion"},
        {"ThingScriptList.GetThingNameByID(1)", "nil"},
        {"ThingScriptList.GetThingState(Potion)", "0"},
        {"ThingScriptList.SetThingStateInTC(1, 0, 21)", "true"},
        {"ThingScriptList.GetThingState(Potion)", "21"},
        {"ThingScriptList.SetThingStateInTC(1, 0, 27)", "false"},
        {"ThingScriptList.SetThingStateInTC(6, 0, 0)", "true"},
        {"ThingScriptList.SetThingStateInTC(7, 0, 0)", "false"},
        {"ThingScriptList.GetThingState(0)", "1000"},
    };
    for (const auto& [source, expected] : cases)
    {
        // The inner parentheses cut a call to exactly one value. A function that returns nothing
        // thus gives nil, where tostring without an argument would raise an error.
        scripts.DoString(std::string("Answer = tostring((") + source + "))");
        EXPECT_EQ(scripts.GetGlobal<std::string>("Answer"), expected) << source;
    }
}
