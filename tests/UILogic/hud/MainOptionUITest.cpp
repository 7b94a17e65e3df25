/*
 * Sends keys and clicks through the whole interface and checks who takes them. Look makes a
 * snapshot of the widgets and counters that a key may change, and Press names those whose entry
 * differs after the key has been held and let go. The fixture itself listens at the end: it counts
 * the notices to the player and, as a receiver of window messages, the keys that come through to
 * the world. The other tests close windows one after another with Escape, and change the line with
 * a server that agrees, refuses or is silent.
 */
#include "core/message/GameSession.h"
#include "core/message/TellPlayer.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUIMessageBox.h"
#include "logic/automation/AutoFightLogic.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "practice/server/Field.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/hud/BottomBarUI.h"
#include "UILogic/hud/MainOptionUI.h"
#include "UILogic/window/ItemCounterUI.h"
#include "UILogic/window/LineChoiceUI.h"

namespace
{
constexpr int32_t LineButton = 290003, ChooseButton = 190152, ReturnButton = 190153, MenuButton = 442056;
constexpr uint32_t Fang = 8011; // which nobody can use
constexpr uint32_t F1 = VK_F1, F12 = VK_F1 + 11;

// The player stands in the meadow. Whoever a key may reach can be asked; what nobody takes is for the world.
class MainOptionUITest : public InterfaceGame, public MessageObserver, public IPlayerNotices
{
protected:
    MainOptionUITest()
    {
        EnterWorld();
        // Waits for the things and shortcuts that come after entering, lest they arrive later and
        // overwrite the two shortcuts set below.
        PlayUntil(
            []
            {
                return GameObjectManager::Instance().GetMainPlayer().CanAct() &&
                       BagManage::Instance().CountThings(Fang) && BottomBarUI::Instance().GetShortcut(1, 0).Id != 0;
            });
        SetPlayerNotices(this);
        MessageSubject::Instance().AddWindowReceiver(this);
        // A thing that nobody can use answers its use with a notice, which ShowMessage counts. So
        // Told shows that a key has reached the bar.
        for (size_t slot : {0, 6})
        {
            BottomBarUI::Instance().SetShortcut(1, slot, {ShortcutKind::Thing, Fang});
        }
    }
    // Otherwise the game would keep a pointer to a fixture that is gone.
    ~MainOptionUITest() { SetPlayerNotices(nullptr); }

    void ShowMessage(const std::u16string&, uint8_t, uint8_t, uint32_t) override { ++Told; }
    bool OnWindowMessage(uint32_t message, uintptr_t key, intptr_t) override
    {
        if (message == WM_KEYDOWN)
        {
            Held = key;
        }
        // A key counts for the world when both its press and its release come here. If somebody
        // took the press, Held is 0 and the release alone adds nothing.
        WorldKeys += message == WM_KEYUP && std::exchange(Held, 0) == key;
        return false;
    }

    UI::GUIListBox& GetLines() { return *UI::As<UI::GUIListBox>(&Widget("LineListBox")); }

    static void OpenCounter() { ItemCounterUI::Instance().Open(999, {}); }
    static void OpenBox() { GetMessageBox().Show(0, IMessageBox::First, u"!", nullptr); }
    void OpenEdit()
    {
        Widget("WidgetsWin").SetVisible(true);
        // Brought to the top first, so that the click meets the field and not a window over it.
        Interface.Top(Widget("WidgetsWin"));
        Click(Widget("NameEdit"));
    }
    void OpenLines()
    {
        MainOptionUI::Instance().Show();
        Click(Widget(LineButton));
        PlayUntil([] { return LineChoiceUI::Instance().IsShown(); });
    }

    std::map<std::string, size_t> Look()
    {
        // An entry has to differ between the states worth telling apart. The counter gives 0 while
        // hidden, 1 when open and empty, and 2 with one digit. The list gives 0 while hidden and 2
        // for its row 0, so a shown first row is not taken for a hidden list.
        return {{"edit", Widget("NameEdit").GetText().size()},
                {"counter", Widget(330100).IsVisible() * (1 + Widget(330105).GetText().size())},
                {"lines", Widget("LineListBox").IsOnScreen() * size_t(2 + GetLines().GetActiveList())},
                {"box", GetMessageBox().IsVisible()},
                {"bag", Widget("ItemBags").IsVisible()},
                {"sheet", Widget("PlayerAttributeUI").IsVisible()},
                {"menu", MainOptionUI::Instance().IsShown()},
                {"bar", Told},
                {"world", WorldKeys}};
    }
    // Names those whom it has reached.
    std::string Press(uint32_t key)
    {
        const auto before = Look();
        Machine.OnMessage(WM_KEYDOWN, key, 0);
        // Keys below F1 also bring a character, so that an edit field has something to write.
        if (key < VK_F1)
        {
            Machine.OnMessage(WM_CHAR, key, 1 << 16);
        }
        // The held key repeats. A window that opened at the press and took the repeat for a second
        // press would shut again, and Look would see no change.
        Machine.OnMessage(WM_KEYDOWN, key, KeyRepeats);
        Machine.OnMessage(WM_KEYUP, key, 0);
        std::string reached;
        // Names come in the order of the map, by the alphabet, with a space after each; two takers
        // would give "bag bar ", which no case expects.
        for (const auto& [name, look] : Look())
        {
            reached += look == before.at(name) ? "" : name + " ";
        }
        return reached;
    }

    size_t Told = 0, WorldKeys = 0;
    uintptr_t Held = 0;
};
}

TEST_F(MainOptionUITest, EachKeyReachesOne)
{
    const std::function<void()> nothing = [] {}, edit = [&] { OpenEdit(); }, lines = [&] { OpenLines(); };
    struct Case
    {
        const char* Name;
        std::vector<std::function<void()>> Opened;
        std::vector<std::pair<uint32_t, std::string>> Keys;
    };
    // The keys of a case build on each other: B opens the bag, so the first Escape closes it and
    // the second one opens the menu. An empty text means that not even the world got the key, as
    // with 2 or under an open box.
    const Case cases[] = {
        {"nothing",
         {},
         {{'1', "bar "},
          {F1, "bar "},
          {'2', ""},
          {'B', "bag "},
          {'Z', "world "},
          {VK_ESCAPE, "bag "},
          {VK_ESCAPE, "menu "}}},
        {"edit", {edit}, {{'1', "edit "}, {'B', "edit "}, {F1, ""}, {VK_ESCAPE, ""}}},
        {"counter", {OpenCounter}, {{'1', "counter "}, {'7', "counter "}, {F1, "bar "}, {'B', "bag "}}},
        {"edit over a counter", {OpenCounter, edit}, {{'1', "edit "}, {VK_RETURN, "world "}}},
        {"lines", {lines}, {{VK_DOWN, "lines "}, {'1', "bar "}, {VK_ESCAPE, "lines "}}},
        {"box", {OpenBox}, {{'1', ""}, {'B', ""}, {'Z', ""}, {F1, ""}, {VK_RETURN, "box "}}},
        {"box over all", {edit, lines, OpenCounter, OpenBox}, {{'1', ""}, {VK_DOWN, ""}, {VK_ESCAPE, "box "}}},
        {"box while he types", {edit, OpenBox}, {{'1', ""}, {'B', ""}, {VK_RETURN, "box "}, {'1', "edit "}}},
    };
    for (const Case& each : cases)
    {
        SCOPED_TRACE(each.Name);
        // Windows left open by the case before would take keys of this one. The box is closed
        // after the keys.
        for (const char* window : {"WidgetsWin", "ItemBags", "ItemCounterWin", "MainOptionWin", "ChooseServerLineWin"})
        {
            Widget(window).SetVisible(false);
        }
        std::ranges::for_each(each.Opened, [](const auto& open) { open(); });
        for (const auto& [key, expected] : each.Keys)
        {
            EXPECT_EQ(Press(key), expected) << key;
        }
        GetMessageBox().Close();
    }
}

TEST_F(MainOptionUITest, EscapeClosesTheTopAndOpensTheMenuWhenNothingIsLeft)
{
    OpenLines();
    OpenCounter();
    EXPECT_EQ(Press('B'), "bag ");
    EXPECT_EQ(Press('C'), "sheet ");
    OpenBox();
    // Windows do not close in the order of their opening: the counter and the lines go before the
    // sheet and the bag, though these came later. With nothing left, Escape turns the menu on, off
    // and on again.
    for (const char* expected : {"box ", "counter ", "lines ", "sheet ", "bag ", "menu ", "menu ", "menu "})
    {
        EXPECT_EQ(Press(VK_ESCAPE), expected);
    }
}

TEST_F(MainOptionUITest, ThePlayerChangesTheLine)
{
    enum Row
    {
        Mine,
        Busy,
        Full,
        Closed
    };
    auto choose = [&](int32_t row)
    {
        Click(*GetLines().GetListItem(row));
        Click(Widget(ChooseButton));
    };
    // Automatic fighting is started to see that it goes on when he is refused and stops when he
    // changes the line.
    TellGame(AutoFightState{true});
    const auto fights = [] { return AutoFightLogic::Instance().IsRunning(); };
    ASSERT_TRUE(fights());
    OpenLines();
    EXPECT_EQ(GetLines().GetListCount(), 4);
    EXPECT_EQ(GetLines().GetActiveList(), Mine);
    choose(Mine);
    EXPECT_TRUE(GetMessageBox().IsVisible());
    PressKey(VK_RETURN);
    // The notice about a full line is there without a wait for the server.
    choose(Full);
    EXPECT_EQ(Told, 1u);
    choose(Closed);
    EXPECT_TRUE(GetMessageBox().IsVisible()); // waits for the server
    PlayUntil([&] { return Told == 2; });
    EXPECT_FALSE(GetMessageBox().IsVisible());
    EXPECT_TRUE(fights()) << "he has stayed on his line";
    Click(Widget(ReturnButton));
    EXPECT_TRUE(MainOptionUI::Instance().IsShown());
    OpenLines();
    Click(Widget(MenuButton));
    EXPECT_TRUE(MainOptionUI::Instance().IsShown() && !LineChoiceUI::Instance().IsShown());

    OpenLines();
    choose(Busy);
    PlayUntil([] { return !LineChoiceUI::Instance().IsShown(); });
    EXPECT_EQ(CurrentSession.Line, 2);
    EXPECT_FALSE(fights());
    EXPECT_FALSE(GetMessageBox().IsVisible());
    PlayUntil([&] { return Told == 3; }); // he is there

    OpenLines();
    Server.On(10502, [](const NetMessage&) {}); // it says nothing more
    choose(Mine);
    PlayFor(21'000);
    EXPECT_EQ(Told, 4u);
    EXPECT_FALSE(GetMessageBox().IsVisible());
}
