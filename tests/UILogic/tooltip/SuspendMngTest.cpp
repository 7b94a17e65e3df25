/*
 * Checks when the tooltip appears and when it goes, both from Lua and from C++. The tests place a
 * widget in a window, ask SuspendMng for a text beside it, let some frames pass and then hide,
 * close or click the widget. SuspendMng is shared by the whole game, so its state carries over
 * from step to step.
 */
#include "core/script/LuaSystem.h"
#include "gui/widget/GUIWindow.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/tooltip/SuspendMng.h"

TEST_F(InterfaceGame, ATooltipGoesWithItsWidget)
{
    Machine.SetState(&Machine.GetLogoState());
    const SuspendMng& tooltips = SuspendMng::Instance();
    UI::GUIWindow& window = Interface.AddWindow(UI::GUIRect::FromEdges(400, 200, 600, 400));
    UI::IGUIElement& widget = Interface.Add<UI::IGUIElement>(UI::GUIRect::FromEdges(50, 50, 90, 90), &window);
    // The script finds the widget by this name.
    widget.SetName("Widget");
    // The text is put between single quotes in Lua, so it must not contain one itself.
    auto explain = [](std::string text)
    { LuaSystem::Instance().DoString("UIAPI.Helper(true, '" + text + "', UIAPI.GetElement('Widget'))"); };

    explain("Opens the bag");
    PlayFor(60);
    EXPECT_TRUE(tooltips.IsVisible());
    explain("");
    // No frame is played before this check: the call hides the tooltip at once.
    EXPECT_FALSE(tooltips.IsVisible());

    Mouse(WM_MOUSEMOVE, Middle(widget));
    SuspendMng::Instance().ShowText(u"Opens the bag", widget.GetRect());
    PlayFor(60);
    EXPECT_TRUE(tooltips.IsVisible());
    // The tooltip has to notice by itself that its widget can no longer be seen, here through the
    // parent and below through Close.
    window.SetVisible(false); // without a word that the pointer has left
    PlayFor(60);
    EXPECT_FALSE(tooltips.IsVisible());

    window.SetVisible(true);
    explain("Opens the bag");
    widget.Close();
    PlayFor(60);
    EXPECT_FALSE(tooltips.IsVisible());
}

TEST_F(InterfaceGame, ATooltipIsNotInTheWayOfWhatAClickOpens)
{
    Machine.SetState(&Machine.GetLogoState());
    SuspendMng& tooltips = SuspendMng::Instance();
    UI::GUIWindow& window = Interface.AddWindow(UI::GUIRect::FromEdges(400, 200, 600, 400));
    const UI::IGUIElement& widget = Interface.Add<UI::IGUIElement>(UI::GUIRect::FromEdges(50, 50, 90, 90), &window);
    const auto show = [&] { tooltips.ShowText(u"An egg", widget.GetRect()); };
    // The release of a button is the message after its press, which is why press + 1 works for
    // both.
    for (const uint32_t press : {WM_LBUTTONDOWN, WM_RBUTTONDOWN})
    {
        // Leaves the widget first, so that the next move enters it anew and the click of the last
        // round no longer counts.
        Mouse(WM_MOUSEMOVE, {10, 10});
        Mouse(WM_MOUSEMOVE, Middle(widget));
        show();
        PlayFor(60);
        EXPECT_TRUE(tooltips.IsVisible());
        Mouse(press, Middle(widget));
        PlayFor(60);
        EXPECT_FALSE(tooltips.IsVisible());
        Mouse(press + 1, Middle(widget));
        // As long as the pointer stays after a click, ShowText brings nothing back. ShowClicked is
        // the way for a text that the click itself asks for.
        show(); // its cell has changed
        EXPECT_FALSE(tooltips.IsVisible());
        tooltips.ShowClicked(std::u16string(u"What he wants to know of it"), widget.GetRect());
        PlayFor(60);
        EXPECT_TRUE(tooltips.IsVisible());
    }
}
