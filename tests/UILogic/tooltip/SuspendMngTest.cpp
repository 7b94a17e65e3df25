#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/tooltip/SuspendMng.h"

TEST_F(InterfaceGame, ATooltipGoesWithItsWidget)
{
    SuspendMng& tooltips = SuspendMng::Instance();
    auto show = [](const char* text)
    { LuaSystem::Instance().DoString(std::string("UIAPI.Helper(true, '") + text + "', UIAPI.GetElement('Anchor'))"); };
    UI::IGUIElement& anchor = Interface.Add<UI::IGUIElement>(UI::GUIRect::FromEdges(500, 300, 540, 320));
    anchor.SetName("Anchor");
    show("Opens the bag");
    PlayFor(60);
    EXPECT_TRUE(tooltips.IsVisible());
    show("");
    EXPECT_FALSE(tooltips.IsVisible());

    show("Opens the bag");
    anchor.Close(); // without a word to the script that shows it
    PlayFor(60);
    EXPECT_FALSE(tooltips.IsVisible());
}
