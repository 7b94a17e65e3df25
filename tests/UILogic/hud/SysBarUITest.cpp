/*
 * Checks the system bar in the running interface: that its bag button and the chat line can be
 * reached on a small screen, that buttons toggle their windows, and that a script call hides and
 * shows it together with the bottom bar.
 */
#include "core/config/ClientConfig.h"
#include "core/script/LuaSystem.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/automation/BattleHelpUI.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/hud/BottomBarUI.h"
#include "UILogic/hud/PlayerAttributeUI.h"
#include "UILogic/hud/SysBarUI.h"
#include "UILogic/pet/PetSysMainUI.h"

using SysBarUITest = InterfaceGame;

TEST_F(SysBarUITest, NothingLiesOnItsButtonsOrTheChatInASmallPicture)
{
    // Both sizes are set before he enters the world, so that the windows are laid out for the
    // small screen.
    ClientConfig::Instance().SetScreenSize(800, 600);
    Interface.SetRect(UI::GUIRect::FromEdges(0, 0, 800, 600));
    EnterWorld();
    PlayFor(60);
    const UI::ElementRef<> bag = SysBarUI::Instance().GetButton(442051);
    // The hit test yields whatever lies on top at that point, so a window covering the button
    // would be returned instead.
    EXPECT_EQ(Interface.HitTest(Middle(*bag)), bag.Get());
    EXPECT_EQ(Interface.HitTest(Middle(Widget(881062))), &Widget(881062)); // where he writes
}

TEST_F(SysBarUITest, EachButtonOpensAndClosesItsWindow)
{
    EnterWorld();
    PlayFor(60);
    const SysBarUI& bar = SysBarUI::Instance();
    const std::pair<int32_t, const LayoutWindow*> buttons[] = {{442001, &PlayerAttributeUI::Instance()},
                                                               {442006, &PetSysMainUI::Instance()},
                                                               {442051, &ItemBagsUI::Instance()},
                                                               {442055, &BattleHelpUI::Instance()}};
    for (const auto& [id, window] : buttons)
    {
        for (const bool isShown : {true, false})
        {
            Click(*bar.GetButton(id));
            EXPECT_EQ(window->IsShown(), isShown) << id;
        }
    }

    for (const bool isShown : {false, true})
    {
        // The same call toggles: the first hides both bars, the second brings them back.
        LuaSystem::Instance().Call("UIShow.ShowBottomUI");
        EXPECT_EQ(bar.IsShown(), isShown);
        EXPECT_EQ(BottomBarUI::Instance().IsShown(), isShown);
    }
}
