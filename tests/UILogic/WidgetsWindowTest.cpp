/*
 * Opens the window by its key after the login and uses it as a player would: types a name, asks
 * for a greeting, turns the wheel over a list, drags the window and closes it.
 */
#include "core/message/MessageBox.h"
#include "gui/widget/GUIListBox.h"
#include "tests/UILogic/InterfaceGame.h"

// The window that shows all widgets to those who work on them has no class: only layout and scripts.
TEST_F(InterfaceGame, TheWindowWithEveryWidgetCanBeUsed)
{
    constexpr uint32_t f12 = 123;
    LogIn(); // while the form is away, no field has the keys
    GetMessageBox().Close();
    UI::IGUIElement& window = *Interface.FindElement("WidgetsWin");
    auto find = [&](const char* name) -> UI::IGUIElement& { return *window.FindChild(name); };
    PressKey(f12);
    ASSERT_TRUE(window.IsOnScreen());

    Click(find("NameEdit"));
    for (char16_t unit : {u'L', u'i', u'n'})
    {
        Machine.OnMessage(WM_CHAR, unit, 0);
    }
    Click(find("GreetBtn"));
    EXPECT_EQ(find("Answer").GetText(), u"Hello, Lin!");

    auto& list = *UI::As<UI::GUIListBox>(&find("List"));
    float top = list.GetListItem(8)->GetRect().Top;
    UI::GUIPoint inList = list.GetRect().GetPosition() + UI::GUIPoint{20, 20};
    Machine.OnMessage(WM_MOUSEMOVE, 0, PackWords(int32_t(inList.X), int32_t(inList.Y)));
    // The turn stands in the high word. One notch down is -120, which moves the rows up and makes
    // their top smaller.
    Machine.OnMessage(WM_MOUSEWHEEL, uintptr_t(PackWords(0, -120)), PackWords(int32_t(inList.X), int32_t(inList.Y)));
    EXPECT_LT(list.GetListItem(8)->GetRect().Top, top);

    UI::GUIPoint place = window.GetPosition();
    // Pressed at 10 and released at 40, the window moves by 30; the height stays at 60.
    for (auto [message, x] :
         {std::pair(WM_MOUSEMOVE, 10), {WM_LBUTTONDOWN, 10}, {WM_MOUSEMOVE, 40}, {WM_LBUTTONUP, 40}})
    {
        Machine.OnMessage(message, 0, PackWords(int32_t(place.X) + x, int32_t(place.Y) + 60));
    }
    EXPECT_EQ(window.GetPosition(), place + UI::GUIPoint({30, 0}));

    Click(find("CloseBtn"));
    EXPECT_FALSE(window.IsVisible());
    PlayFor(60);
    // The first press opens the window again and the second closes it. A script that still took it
    // for open would end with it visible.
    PressKey(f12);
    PressKey(f12);
    EXPECT_FALSE(window.IsVisible());
}
