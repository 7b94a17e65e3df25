/*
 * Drags, clicks and types in the bag and the character sheet as a player would, and checks both
 * the client's windows and the things that the practice server then reports. A thing can be
 * dropped by letting go over its target, or it can hang on the cursor until the next click; Drag,
 * Carry and DropAt play these two ways. A drop may move, merge, swap, split or, after a question,
 * destroy things. Several tests change the thing on the server while the player still holds it or
 * thinks about a question, as the answer must then not hit something else.
 */
#include "core/message/AskPlayer.h"
#include "core/message/MessageBox.h"
#include "gui/widget/GUIMessageBox.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/chat/ChatLogic.h"
#include "logic/thing/CDConfiguration.h"
#include "platform/VirtualKeys.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/ThingsGame.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/hud/PlayerAttributeUI.h"
#include "UILogic/tooltip/SuspendMng.h"
#include "UILogic/window/ItemCounterUI.h"

namespace
{
// FirstCell and the numbers after it name widgets, except for QuestPage, which is the index of a
// tab.
constexpr int32_t FirstCell = 110100, Pages = 110060, QuestPage = 3, SplitSwitch = 110034, TidyButton = 110033;
constexpr int32_t CounterNumber = 330105, CounterNine = 330119, CounterErase = 330102, CounterOk = 330103;
constexpr int32_t MessageBoxWindow = 445000;
constexpr int32_t FirstWornCell = 900005; // of the slots 0, 1, 2 …
constexpr uint32_t Potion = 8001, ManaPotion = 8002, Fang = 8011, Token = 101, WoodenSword = 20001, Sword = 20002,
                   Ring = 20040;
constexpr UI::GUIPoint Ground{650, 60}, Neutral{730, 215}; // outside of all windows; the roof of the bag

constexpr ThingPlace Worn(int32_t slot)
{
    return {ContainerType::Worn, slot};
}
// A place made without arguments marks the ground, and DropAt compares with it before it looks for
// a cell.
constexpr ThingPlace OnGround;

// The player stands in the meadow with his bag and his character sheet open.
class ItemBagsUITest : public ThingsGame
{
protected:
    ItemBagsUITest()
    {
        // The things come from the server, so the bag is opened after the quest bag has its first
        // one.
        PlayUntil([] { return FindThing(Quest(0)); });
        PressKey('B');
        PressKey('C');
        PlayFor(60);
    }

    // The pages share 20 cells. Slot 30 is cell 10 of its page, widget 110110, which shows slot 10
    // as long as the first page is open. Call ShowPageOf before.
    UI::IGUIElement& Cell(const ThingPlace& place)
    {
        return Widget(place.Container == ContainerType::Worn ? FirstWornCell + place.Slot
                                                             : FirstCell + place.Slot % 20);
    }
    void TurnTo(int32_t page) { Click(*UI::As<UI::GUITabBar>(&Widget(Pages))->GetTabButton(page)); }
    void ShowPageOf(const ThingPlace& place)
    {
        // Slot 45 lies on page 2. The quest bag has one page of its own, whatever the slot.
        const int32_t page = place.Container == ContainerType::QuestBag ? QuestPage : place.Slot / 20;
        if (place.Container != ContainerType::Worn && UI::As<UI::GUITabBar>(&Widget(Pages))->GetCurrentTab() != page)
        {
            TurnTo(page);
        }
    }

    // With the button held, the pointer is there now.
    void Drag(const ThingPlace& from, UI::GUIPoint to)
    {
        // The page has to be turned first, because from the next step on the button is down. The
        // caller must let go of it.
        ShowPageOf(from);
        for (uint32_t message : {WM_MOUSEMOVE, WM_LBUTTONDOWN})
        {
            Mouse(message, Middle(Cell(from)));
        }
        Mouse(WM_MOUSEMOVE, to);
    }
    // He has let go where nothing takes it, and it hangs on the cursor.
    void Carry(const ThingPlace& from)
    {
        Drag(from, Neutral);
        Mouse(WM_LBUTTONUP, Neutral);
        EXPECT_TRUE(IsHolding());
    }
    // Expects a Drag before it, with the button still down. A carried thing is let go over neutral
    // ground, which frees the button to turn the page, and dropped by a click. Otherwise letting
    // go over the target is the drop itself.
    void DropAt(const ThingPlace& to, bool isCarried)
    {
        if (isCarried)
        {
            Mouse(WM_LBUTTONUP, Neutral);
            ShowPageOf(to);
        }
        const UI::GUIPoint point = to == OnGround ? Ground : Middle(Cell(to));
        isCarried ? ClickAt(point) : Mouse(WM_LBUTTONUP, point);
    }

    static bool IsHolding() { return HandShow::Instance().IsHolding(); }
    static bool IsAsked() { return GetMessageBox().IsVisible(); }
    void WaitForAnswers()
    {
        // A place is free when it is empty or its thing is no longer locked, as it is while the
        // server's answer is awaited.
        auto isFree = [](const ThingPlace& place) { return !FindThing(place) || !FindThing(place)->IsLocked(); };
        PlayUntil([&] { return isFree(Bag(0)) && isFree(Bag(1)) && isFree(Bag(2)) && isFree(Worn(0)); });
    }
};
}

TEST_F(ItemBagsUITest, EachDropDoesWhatItMeans)
{
    struct Case
    {
        ThingPlace From;
        uint32_t Thing;
        ThingPlace To;
        // Lies at the target beforehand; 0 leaves it empty.
        uint32_t Other;
        // Thing and count as Describe writes them, as in 8001x3. An empty place gives an empty
        // text.
        std::string FromAfter, ToAfter;
    };
    // Some pairs differ in one detail only. Potions on potions merge, 3 and 3 to 6, while on mana
    // potions they change places. The worn sword comes off into an empty cell, but not onto
    // potions, which could not be worn in its stead.
    const Case cases[] = {
        {Bag(0), Potion, Bag(15), 0, "", "8001x3"},
        {Bag(0), Potion, Bag(30), 0, "", "8001x3"}, // on another page
        {Bag(0), Potion, Bag(1), Potion, "", "8001x6"},
        {Bag(0), Potion, Bag(1), ManaPotion, "8002x3", "8001x3"},
        {Bag(0), Potion, Bag(0), Potion, "8001x3", "8001x3"},
        {Bag(0), Potion, Bag(50), 0, "8001x3", ""}, // which is closed
        {Bag(0), Potion, Quest(5), 0, "8001x3", ""},
        {Bag(0), Sword, Worn(0), WoodenSword, "20001x1", "20002x1"},
        {Bag(0), Ring, Worn(0), WoodenSword, "20040x1", "20001x1"},
        {Bag(0), Potion, Worn(0), 0, "8001x3", ""},
        {Bag(0), Potion, OnGround, 0, "", ""},
        {Quest(0), Token, Quest(5), 0, "", "101x1"},
        {Quest(0), Token, Bag(15), 0, "101x1", ""},
        {Quest(0), Token, Worn(0), 0, "101x1", ""},
        {Quest(0), Token, OnGround, 0, "101x1", ""},
        {Worn(0), WoodenSword, Bag(15), 0, "", "20001x1"},
        {Worn(0), WoodenSword, Bag(1), Potion, "20001x1", "8001x3"},
        {Worn(0), WoodenSword, Quest(5), 0, "20001x1", ""},
        {Worn(0), WoodenSword, Worn(1), 0, "20001x1", ""},
        {Worn(0), WoodenSword, OnGround, 0, "20001x1", ""},
    };
    auto countOf = [](uint32_t thing) { return uint16_t(thing == Potion || thing == ManaPotion ? 3 : 1); };
    for (const auto& [from, thing, to, other, fromAfter, toAfter] : cases)
    {
        SCOPED_TRACE(
            Format("%u from %d, %d to %d, %d", thing, int(from.Container), from.Slot, int(to.Container), to.Slot));
        Lay(Worn(1), 0);
        // Neither the ground nor a closed slot can be given anything beforehand.
        if (to != OnGround && to != Bag(50))
        {
            Lay(to, other, countOf(other));
        }
        Lay(from, thing, countOf(thing));
        // True where the target can't be reached in one pull: on the ground, on another page or in
        // another container. The thing is then carried and dropped by a click.
        const bool isOtherPage = to == OnGround || IsBag(from.Container) != IsBag(to.Container) || to.Slot >= 20 ||
                                 from.Container != to.Container;
        Drag(from, Neutral);
        EXPECT_TRUE(IsHolding());
        DropAt(to, isOtherPage);
        EXPECT_FALSE(IsHolding());
        EXPECT_EQ(IsAsked(), to == OnGround && IsBag(from.Container)); // or he reads that it stays
        // Agrees to the question where there is one. In the other cases the key has nothing to
        // answer.
        PressKey(VK_RETURN);
        EXPECT_FALSE(IsAsked());
        PlayFor(60);
        // Locks go first, so that the places are compared after the server has answered.
        WaitForAnswers();
        // A refused drop looks the same before and after, so for those cases this is true at once.
        PlayUntil([&] { return Describe(from) == fromAfter && Describe(to) == toAfter; });
    }
}

TEST_F(ItemBagsUITest, WhatHeCarriesGoesBackWhenItMust)
{
    const UI::IGUIElement& hand = *Interface.FindElement("HandWin");
    // Each entry ends the carrying in its own way and starts with the left button still held.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"right button", [&] { RightClick(Ground); }},
        {"right button while the left one is held",
         [&]
         {
             // The left button comes up over a cell that could take the thing, yet nothing may be
             // dropped after the right one has ended it.
             Mouse(WM_RBUTTONDOWN, Ground);
             Mouse(WM_RBUTTONUP, Ground);
             Mouse(WM_LBUTTONUP, Middle(Cell(Bag(1))));
         }},
        {"used up", [&] { Lay(Bag(0), 0); }},
        {"another one", [&] { Lay(Bag(0), Fang, 2); }},
        {"locked", [&] { ThingContainers::Instance().SetThingState(Bag(0), ThingLockState::Use); }},
        {"Escape",
         [&]
         {
             // Escape is used up by the thing in the hand, so it must not close the bag as well.
             PressKey(VK_ESCAPE);
             EXPECT_TRUE(ItemBagsUI::Instance().IsShown());
         }},
        {"the bag's key", [&] { Mouse(WM_LBUTTONUP, Neutral), PressKey('B'); }},
    };
    for (const auto& [name, end] : cases)
    {
        SCOPED_TRACE(name);
        // Emptied first, so that the lock or the other thing from the case before is gone.
        Lay(Bag(0), 0);
        Lay(Bag(0), Potion, 5);
        ItemBagsUI::Instance().Show();
        Drag(Bag(0), Neutral);
        EXPECT_TRUE(IsHolding() && hand.IsOnScreen());
        EXPECT_EQ(Middle(hand), Neutral);
        end();
        PlayFor(60);
        EXPECT_FALSE(IsHolding() || hand.IsOnScreen());
        // Some cases end with the button still down. Letting go and withdrawing a question gives
        // the next one a clean start.
        Mouse(WM_LBUTTONUP, Neutral);
        WithdrawQuestion();
    }
}

TEST_F(ItemBagsUITest, WhatHeCarriesStaysWhereNothingTakesIt)
{
    const std::string before = Describe(Bag(1));
    // A cell that is switched off takes no drop, so the click there leaves the thing on the
    // cursor.
    Cell(Bag(2)).SetEnable(false);
    Drag(Bag(0), Neutral);
    Mouse(WM_LBUTTONUP, {-20, 900}); // outside of the game's window
    EXPECT_TRUE(IsHolding());
    ClickAt(Middle(Cell(Bag(2))));
    EXPECT_TRUE(IsHolding());
    // Pressing on another thing must not exchange it for the one in the hand.
    Drag(Bag(1), Neutral); // he moves while he clicks
    Mouse(WM_LBUTTONUP, Neutral);
    EXPECT_EQ(HandShow::Instance().GetSource().GetPlace(), Bag(0));
    // The stack shrinks but is still the same one, so it stays in the hand, now with 11.
    World->Get<PracticeThings>().Take(Potion); // one is used meanwhile
    PlayUntil([] { return Describe(Bag(0)) == "8001x11"; });
    EXPECT_TRUE(IsHolding());
    GetMessageBox().Show(0, IMessageBox::First, u"!", nullptr);
    ClickAt(Ground); // the box keeps him from it
    EXPECT_TRUE(IsHolding());
    PressKey(VK_RETURN);
    EXPECT_FALSE(IsAsked());
    ClickAt(Ground);
    EXPECT_FALSE(IsHolding());
    // A hasty second click on the ground could land on the button of the box that has just opened.
    // It must not count as agreement.
    Click(*UI::As<UI::GUIMessageBox>(&Widget(MessageBoxWindow))->GetOkButton()); // the second click of two
    EXPECT_TRUE(IsAsked());
    const auto isCounted = [](const auto& widget) { return widget->GetText().find(u"(11)") != std::u16string::npos; };
    EXPECT_TRUE(std::ranges::any_of(Widget(MessageBoxWindow).GetChildren(), isCounted)) << "all of them would go";
    // The question was about potions, so agreeing now must not destroy the fangs that have taken
    // their place.
    Lay(Bag(0), Fang, 2); // while he thinks about it
    PressKey(VK_RETURN);
    PlayFor(100);
    EXPECT_EQ(Describe(Bag(0)), "8011x2");
    EXPECT_EQ(Describe(Bag(1)), before);
}

TEST_F(ItemBagsUITest, HeThrowsAwayWhatHeHasAgreedTo)
{
    // The lambda returns nothing, as ASSERT_TRUE needs. A failure there ends the lambda, not the
    // test.
    const auto throwAway = [this](uint16_t count)
    {
        Lay(Bag(0), 0);
        Lay(Bag(0), Potion, count);
        Carry(Bag(0));
        ClickAt(Ground);
        ASSERT_TRUE(IsAsked());
    };
    // He agrees to three, but by then there are five. Nothing is destroyed, and the question comes
    // again with the new number.
    throwAway(3);
    auto grown = std::get<ItemRecord>(FindThing(Bag(0))->GetRecord());
    grown.Count = 5;
    World->Get<PracticeThings>().Change(Bag(0), grown);
    PlayUntil([] { return Describe(Bag(0)) == "8001x5"; });
    PressKey(VK_RETURN);
    PlayFor(100);
    EXPECT_EQ(Describe(Bag(0)), "8001x5");
    ASSERT_TRUE(IsAsked()) << "about all five";
    PressKey(VK_RETURN);
    PlayUntil([] { return Describe(Bag(0)).empty(); });

    throwAway(3);
    World->Get<PracticeThings>().Take(Potion); // fewer are no more than he has agreed to
    PlayUntil([] { return Describe(Bag(0)) == "8001x2"; });
    PressKey(VK_RETURN);
    PlayUntil([] { return Describe(Bag(0)).empty(); });

    throwAway(3);
    // A thing that has been locked since the question came up stays, and the chat tells him why.
    ThingContainers::Instance().SetThingState(Bag(0), ThingLockState::Use);
    PressKey(VK_RETURN);
    PlayFor(100);
    EXPECT_EQ(Describe(Bag(0)), "8001x3");
    const auto& lines = ChatLogic::Instance().GetRecords(AllChannels);
    EXPECT_EQ(lines.back()->Text, GetMessageText("DelItem_Nothing"));
}

TEST_F(ItemBagsUITest, StacksAreSplitByNumber)
{
    Lay(Bag(0), Potion, 15);
    const UI::IGUIElement& number = Widget(CounterNumber);
    auto& split = *UI::As<UI::GUICheckBox>(&Widget(SplitSwitch));
    auto isAsked = [] { return ItemCounterUI::Instance().IsShown(); };

    Click(split);
    Drag(Bag(0), Neutral);
    // Splitting needs an empty target. The switch goes off all the same, so it serves for one
    // drop.
    Mouse(WM_LBUTTONUP, Middle(Cell(Bag(1)))); // which is not empty
    EXPECT_FALSE(isAsked() || split.IsChecked());

    Click(split);
    Drag(Bag(0), Neutral);
    Mouse(WM_LBUTTONUP, Middle(Cell(Bag(15))));
    EXPECT_TRUE(isAsked());
    const UI::GUIRect counter = number.GetParent()->GetRect();
    // Pulls at the corner of the counter, far beyond the screen.
    Mouse(WM_LBUTTONDOWN, counter.GetPosition() + UI::GUIPoint{4, 4});
    Mouse(WM_MOUSEMOVE, {2000, 2000});
    Mouse(WM_LBUTTONUP, {2000, 2000});
    EXPECT_EQ(number.GetParent()->GetRect(), counter); // it stays where he sees it
    Click(Widget(CounterNine));
    EXPECT_EQ(number.GetText(), u"9");
    // A second 9 would make 99. Of 15 potions at most 14 can be split off, since one has to stay
    // behind.
    Click(Widget(CounterNine));
    EXPECT_EQ(number.GetText(), u"14");
    // Takes away one digit, leaving 1 of 14. The keys then make it 11, 1 and 12.
    Click(Widget(CounterErase));
    // Letters are not for the counter, so the key still closes the character sheet.
    PressKey('C'); // opens and closes windows as ever
    EXPECT_FALSE(PlayerAttributeUI::Instance().IsShown());
    PressKey(VK_NUMPAD0 + 1);
    PressKey(VK_BACK);
    PressKey('2');
    EXPECT_EQ(number.GetText(), u"12");
    Click(Widget(CounterOk));
    // 12 of 15 have gone to the new place and 3 are left.
    PlayUntil([] { return Describe(Bag(0)) == "8001x3" && Describe(Bag(15)) == "8001x12"; });

    // Shift held during the drop does the same as the switch.
    Machine.OnMessage(WM_KEYDOWN, VK_SHIFT, 0);
    Drag(Bag(15), Neutral);
    Mouse(WM_LBUTTONUP, Middle(Cell(Bag(16))));
    Machine.OnMessage(WM_KEYUP, VK_SHIFT, 0);
    EXPECT_TRUE(isAsked());
    PressKey('4');
    // The number was typed for potions. With fangs in their place, Return closes the counter and
    // splits nothing.
    Lay(Bag(15), 0);
    Lay(Bag(15), Fang, 9);
    PressKey(VK_RETURN);
    EXPECT_FALSE(isAsked());
    PlayFor(100);
    EXPECT_EQ(Describe(Bag(15)), "8011x9");
    EXPECT_EQ(Describe(Bag(16)), "");
}

TEST_F(ItemBagsUITest, CellsShowWhatIsInThem)
{
    // The layers belong to the cell and not to the thing, so a reference to one stays good while
    // things and pages change.
    auto layerOf = [&](const ThingPlace& place, size_t layer) -> const UI::IGUIElement&
    { return *Cell(place).GetChildren()[layer]; };
    constexpr size_t icon = 0, cover = 1, lock = 2;
    Lay(Bag(0), Potion, 12);
    Lay(Bag(1), Ring);
    EXPECT_EQ(layerOf(Bag(0), icon).GetText(), u"12");
    // A single thing shows no number.
    EXPECT_EQ(layerOf(Bag(1), icon).GetText(), u"");
    EXPECT_FALSE(layerOf(Bag(15), icon).IsOnScreen());
    Carry(Bag(0));
    // The cover marks the place from which the carried thing comes, until it goes back.
    EXPECT_TRUE(layerOf(Bag(0), cover).IsOnScreen());
    RightClick(Ground);
    EXPECT_FALSE(layerOf(Bag(0), cover).IsOnScreen());

    // The sweep goes with its thing, and ends with its time.
    const UI::IGUIElement& sweep = *layerOf(Bag(0), icon).GetChild(0);
    // The potion takes part in this cooldown and the ring beside it doesn't.
    CDConfiguration::Instance().StartConfigured(2);
    PlayFor(60);
    EXPECT_TRUE(sweep.IsOnScreen());
    // The sweep is a row of pictures 64 apart, starting at 256. After ten seconds it has reached
    // number 6, at 640.
    EXPECT_EQ(sweep.GetTextureRect(), UI::GUIRect::FromEdges(256, 448, 292, 484));
    EXPECT_FALSE(layerOf(Bag(1), icon).GetChild(0)->IsOnScreen());
    PlayFor(10'000);
    EXPECT_EQ(sweep.GetTextureRect().Left, 256 + 6 * 64);
    Lay(Bag(0), 0);
    // The cooldown is kept apart from the cell: it vanishes with the potion and is further along
    // when a potion comes back.
    Lay(Bag(0), Ring);
    EXPECT_FALSE(sweep.IsOnScreen());
    Lay(Bag(0), 0);
    Lay(Bag(0), Potion, 2);
    EXPECT_TRUE(sweep.IsOnScreen());
    PlayFor(10'000);
    EXPECT_FALSE(sweep.IsOnScreen());
    CDConfiguration::Instance().StartConfigured(2);
    PlayFor(60);
    PressKey('B');
    // A hidden window may not have followed the time, so it must look anew when it opens.
    PlayFor(20'000);
    PressKey('B'); // it has ended while nobody looked
    EXPECT_FALSE(sweep.IsOnScreen());

    // Tooltips follow what the pointer is on.
    SuspendMng& tips = SuspendMng::Instance();
    Mouse(WM_MOUSEMOVE, Middle(Cell(Bag(0))));
    EXPECT_TRUE(tips.IsVisible());
    // The pointer doesn't move from here on, so the tooltip has to follow the change in the cell
    // by itself.
    Lay(Bag(0), 0);
    EXPECT_FALSE(tips.IsVisible());
    Lay(Bag(0), Ring);
    EXPECT_TRUE(tips.IsVisible()) << "as when the player puts something on and gets back what he wore";
    // With a ring worn as well, the tooltip gets another page for comparison.
    Lay(Worn(9), Ring);
    const UI::IGUIElement& lastPage = *Interface.GetChildren().back(); // whose first child is its frame
    EXPECT_EQ(lastPage.GetChild(1)->GetText(), GetMessageText("SspndCurrent"));
    TurnTo(2);
    // Slots 0 to 44 are open, so 45, the sixth cell of this page, is the first with a lock.
    EXPECT_TRUE(layerOf(Bag(45), lock).IsOnScreen());
    EXPECT_FALSE(layerOf(Bag(44), lock).IsOnScreen());
    Mouse(WM_MOUSEMOVE, Middle(Cell(Bag(45))));
    EXPECT_TRUE(tips.IsVisible());
    Mouse(WM_MOUSEMOVE, Middle(Widget(TidyButton)));
    EXPECT_TRUE(tips.IsVisible());
    Mouse(WM_MOUSEMOVE, Neutral);
    EXPECT_FALSE(tips.IsVisible());
    EXPECT_EQ(Widget(110530).GetText() + u" " + Widget(110531).GetText() + u" " + Widget(110532).GetText(), u"1 23 45");
}

TEST_F(ItemBagsUITest, TheWindowThatWasOpenedLastIsAskedFirst)
{
    // Writes down who was asked and for what: the name, then the action as a digit, as in "b2".
    struct Taker final : IBagUIEvent
    {
        Taker(std::string& calls, char name) : Calls(calls), Name(name) { ItemBagsUI::Instance().AddListener(this); }
        bool OnBagSlotAction(const ThingPlace&, Action action) override
        {
            Calls += {Name, char('0' + int(action)), ' '};
            // Whoever returns true has taken the click, and nobody else is asked.
            return Name == 'a';
        }
        std::string& Calls;
        char Name;
    };
    std::string calls;
    // The last one made is asked first: b passes and a takes it, so the first, named with an
    // exclamation mark, must not appear in the list. The text is declared before them because they
    // refer to it until they are gone.
    Taker never(calls, '!'), shop(calls, 'a'), forge(calls, 'b');
    Lay(Bag(0), Potion, 5);
    RightClick(Middle(Cell(Bag(0))));
    ClickAt(Middle(Cell(Bag(0))));
    ClickAt(Middle(Cell(Bag(15)))); // nothing is there
    TurnTo(QuestPage);
    RightClick(Middle(Cell(Quest(0))));
    EXPECT_EQ(calls, "b2 a2 b0 a0 b3 a3 ");
    // The right click would normally use a potion, but it was taken, so there are still five.
    EXPECT_EQ(Describe(Bag(0)), "8001x5");
}
