/*
 * Opens a help text from Lua beside a small widget near each corner of the screen. Wherever there
 * is room, it has to touch the widget from above or below and line up with its left or right edge.
 * An empty text hides it, and so does closing the widget.
 */
#include "tests/UILogic/InterfaceGame.h"

TEST_F(InterfaceGame, AHelpTextStandsBesideItsWidgetAndOnTheScreen)
{
    UI::IGUIElement& anchor = Interface.Add<UI::IGUIElement>(UI::GUIRect::FromEdges(0, 0, 40, 20));
    anchor.SetName("Anchor");
    UI::IGUIElement& window = *Interface.FindElement("UIHelper");
    for (UI::GUIPoint corner : {UI::GUIPoint{10, 10}, {980, 10}, {10, 740}, {980, 740}})
    {
        anchor.SetPosition(corner);
        LuaSystem::Instance().DoString("UIAPI.Helper(true, 'Opens the bag', UIAPI.GetElement('Anchor'))");
        UI::GUIRect rect = window.GetRect(), beside = anchor.GetRect();
        EXPECT_TRUE(window.IsOnScreen());
        EXPECT_GT(rect.GetWidth(), 40);
        // Cutting changes nothing only if the whole rectangle lies on the screen.
        EXPECT_EQ(rect.CutTo(Interface.GetRect()), rect);
        EXPECT_TRUE(rect.Top == beside.Bottom || rect.Bottom == beside.Top);
        EXPECT_TRUE(rect.Left == beside.Left || rect.Right == beside.Right);
    }
    LuaSystem::Instance().DoString("UIAPI.Helper(true, '', UIAPI.GetElement('Anchor'))");
    EXPECT_FALSE(window.IsVisible());

    anchor.SetPosition({500, 10});
    // Ten times 14 characters make 140, which must not push the window over the left edge.
    LuaSystem::Instance().DoString("UIAPI.Helper(true, ('Opens the bag '):rep(10), UIAPI.GetElement('Anchor'))");
    EXPECT_GE(window.GetRect().Left, 0);
    PlayFor(60);
    EXPECT_TRUE(window.IsVisible());
    anchor.Close(); // without a word to the script that shows it
    PlayFor(60);
    EXPECT_FALSE(window.IsVisible());
}
