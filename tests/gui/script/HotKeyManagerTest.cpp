/*
 * Checks that pressing R runs the script bound to it once, but not on key repeats, with Ctrl held
 * or while the chat takes the keys.
 */
#include "core/script/LuaSystem.h"
#include "platform/VirtualKeys.h"
#include "tests/UILogic/InterfaceGame.h"

using HotKeyManagerTest = InterfaceGame;

TEST_F(HotKeyManagerTest, AKeyRunsItsScriptUnlessHeWrites)
{
    // Static, since the lambda captures nothing and may stay bound after the test has ended.
    static int rides = 0;
    EnterWorld();
    LuaSystem& scripts = LuaSystem::Instance();
    scripts.Bind("Test.Ride", [] { ++rides; });
    scripts.DoString("Mount.CallMount = Test.Ride");
    PressKey('R');
    EXPECT_EQ(rides, 1);
    Machine.OnMessage(WM_KEYDOWN, 'R', KeyRepeats);
    EXPECT_EQ(rides, 1) << "he holds it";
    Machine.OnMessage(WM_KEYDOWN, VK_CONTROL, 0);
    PressKey('R');
    Machine.OnMessage(WM_KEYUP, VK_CONTROL, 0);
    EXPECT_EQ(rides, 1) << "that is another key";
    PressKey(VK_RETURN); // into the chat
    PressKey('R');
    EXPECT_EQ(rides, 1);
    PressKey(VK_RETURN);
    PressKey('R');
    EXPECT_EQ(rides, 2);
}
