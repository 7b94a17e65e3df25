/*
 * Plays the storage window against the practice server, with drags, right clicks and money going
 * both ways between bag and storage. The fixture opens the storage by talking to the keeper, so a
 * test starts with both windows up. A deed in a window locks the thing and sends a wish, and the
 * slots change once the server has answered, so the tests wait for a state with PlayUntil instead
 * of reading it at once. The later tests cut a visit short, or hold an answer back, to see that
 * nothing is lost or left locked.
 */
#include "core/message/MessageBox.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "platform/VirtualKeys.h"
#include "practice/server/Neighbours.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/ThingsGame.h"
#include "UILogic/bag/StorageUI.h"
#include "UILogic/window/ItemCounterUI.h"

namespace
{
// The cells are numbered on from FirstCell, so slot 5 is widget 111105. Both storage pages use the
// same numbers, and the tab decides which container a cell stands for.
constexpr int32_t FirstCell = 111100, DepositButton = 111002, DrawButton = 111003, CloseButton = 111004,
                  BagPages = 110060, CounterMost = 330101, CounterOk = 330103, MessageBox = 445000;
// Token lives in the quest bag: the normal bag and the storage both refuse it in the cases below.
constexpr uint32_t Token = 101, Potion = 8001, ManaPotion = 8002, Sword = 20002, Ring = 20040;
constexpr UI::GUIPoint Ground{650, 60}; // outside of all windows

constexpr ThingPlace Stored(int32_t slot)
{
    return {ContainerType::NormalStorage, slot};
}
constexpr ThingPlace Reward(int32_t slot)
{
    return {ContainerType::RewardStorage, slot};
}
// A default place stands for no slot at all. PointAt compares with it before it looks at the
// container.
constexpr ThingPlace OnGround;

// The keeper has opened the player's storage for him, and his bag lies beside it.
class StorageUITest : public ThingsGame, protected IPlayerNotices
{
protected:
    // The notices are taken over first, and he must stand by the keeper before Open can talk to
    // her.
    StorageUITest()
    {
        SetPlayerNotices(this);
        GoToKeeper();
        Open();
    }
    // The notices must let go of the fixture before it is gone, or the next message would reach a
    // dead object.
    ~StorageUITest() { SetPlayerNotices(nullptr); }

    void GoToKeeper()
    {
        // A test may have hidden the keeper, so she is shown again before he walks to her.
        World->Get<PracticeNeighbours>().Show(Keeper);
        GoTo(MeadowPlaces::Keeper - glm::vec2(2, 3));
    }
    void Open()
    {
        TalkTo(Keeper);
        ChooseEntry(0, StorageManager::Instance());
        // A failed assertion returns from this method alone. The constructor or test that called
        // it still goes on.
        ASSERT_TRUE(IsOpen() && ItemBagsUI::Instance().IsShown());
    }
    static bool IsOpen() { return StorageManager::Instance().IsOpen() && StorageUI::Instance().IsShown(); }
    static bool IsAsked() { return GetMessageBox().IsVisible(); }
    static bool IsCounting() { return ItemCounterUI::Instance().IsShown(); }

    void TurnTo(UI::IGUIElement& pages, int32_t page) { Click(*UI::As<UI::GUITabBar>(&pages)->GetTabButton(page)); }
    // Where it can be seen now.
    UI::GUIPoint PointAt(const ThingPlace& place)
    {
        // This has to come first, since the ground has no page to turn to and no cell to find.
        if (place == OnGround)
        {
            return Ground;
        }
        if (IsStorage(place.Container))
        {
            // The comparison serves as the page number: 1 for rewards, 0 for the normal storage.
            // The click is a lasting side effect, as the window stays on that page after the point
            // is returned.
            TurnTo(*Interface.FindElement("StorageTabs"), place.Container == ContainerType::RewardStorage);
            return Middle(Widget(FirstCell + place.Slot));
        }
        TurnTo(Widget(BagPages), place.Container == ContainerType::QuestBag ? 3 : 0);
        return Middle(*ItemBagsUI::Instance().FindCell(place));
    }
    void WaitForAnswers()
    {
        PlayUntil(
            []
            {
                // A thing is locked while its wish is unanswered, so no lock in these four
                // containers means that nothing is under way. Empty containers count as free.
                bool isFree = true;
                for (ContainerType type : {ContainerType::NormalBag, ContainerType::QuestBag,
                                           ContainerType::NormalStorage, ContainerType::RewardStorage})
                {
                    ThingContainers::Instance().Get(type).ForEachThing([&](const ThingPlace&, const Thing& thing)
                                                                       { isFree &= !thing.IsLocked(); });
                }
                return isFree;
            });
    }

    // Keeps just the latest text, and nothing clears it between two checks.
    void ShowMessage(const std::u16string& text, uint8_t, uint8_t, uint32_t) override { Told = text; }

    std::u16string Told;
};
}

TEST_F(StorageUITest, EachDropDoesWhatItMeans)
{
    // Each row lays Thing at From and Other at To, drags one onto the other and names what both
    // places hold afterwards, "" being an empty slot. A potion dropped on a potion, for example,
    // leaves "" and "8001x2". Box is the key of the refusal he is shown, and stays empty where no
    // refusal is expected.
    const struct
    {
        ThingPlace From;
        uint32_t Thing;
        ThingPlace To;
        uint32_t Other;
        std::string FromAfter, ToAfter;
        const char* Box = "";
    } cases[] = {
        {Bag(0), Potion, Stored(5), 0, "", "8001x1"},
        {Bag(0), Potion, Stored(5), ManaPotion, "8002x1", "8001x1"},
        {Stored(0), Potion, Bag(15), 0, "", "8001x1"},
        {Stored(0), Potion, Bag(1), Sword, "20002x1", "8001x1"},
        {Stored(0), Potion, Stored(1), Potion, "", "8001x2"},
        {Stored(0), Potion, Stored(1), Sword, "20002x1", "8001x1"},
        {Stored(0), Potion, Stored(45), 0, "8001x1", ""}, // which is closed
        {Stored(0), Potion, OnGround, 0, "", ""},
        {Stored(0), Token, Bag(15), 0, "101x1", "", "eSE_CannotIntoNBag"},
        {Quest(0), Token, Stored(5), 0, "101x1", "", "eBE_CannotStorage"},
        {Reward(0), Potion, Reward(5), 0, "", "8001x1"},
        {Reward(0), Potion, Bag(15), 0, "", "8001x1"},
        {Reward(0), Potion, Bag(1), Sword, "8001x1", "20002x1"}, // which cannot be left there
        {Bag(0), Potion, Reward(5), 0, "8001x1", ""},
    };
    for (const auto& [from, thing, to, other, fromAfter, toAfter, refusal] : cases)
    {
        SCOPED_TRACE(
            Format("%u from %d, %d to %d, %d", thing, int(from.Container), from.Slot, int(to.Container), to.Slot));
        // Neither the ground nor the closed slot can have anything laid in it beforehand.
        if (to != OnGround && to != Stored(45))
        {
            Lay(to, other);
        }
        Lay(from, thing);
        // PointAt turns pages, so the goal is looked up first and the source last. That way the
        // source's page is in view when the drag begins.
        const UI::GUIPoint goal = PointAt(to);
        Drag(PointAt(from), goal);
        if (to == OnGround)
        {
            ClickAt(Ground); // the first release was for the window
        }
        // An empty refusal begins with the terminating zero, so *refusal is false for it. A box is
        // expected for a refusal and for the question before a thing is thrown away.
        EXPECT_EQ(IsAsked(), to == OnGround || *refusal);
        EXPECT_EQ(*refusal ? Widget(MessageBox).GetChild(3)->GetText() : u"", *refusal ? GetMessageText(refusal) : u"");
        // Answers the question or closes the refusal. It is pressed in the other cases too, where
        // no box is up.
        PressKey(VK_RETURN);
        PlayFor(60);
        // A refused move must end as it began, so the expected texts would match even before the
        // answer. Waiting for the locks first makes the comparison count.
        WaitForAnswers();
        PlayUntil([&] { return Describe(from) == fromAfter && Describe(to) == toAfter; });
    }
}

TEST_F(StorageUITest, ARightClickSendsAThingToTheOtherSide)
{
    // Puts a ring into each slot that is still empty and leaves the others as they are, so the
    // things under test keep their places.
    const auto fill = [this](ContainerType type)
    {
        for (int32_t slot = 0; slot < ThingContainers::Instance().Get(type).GetSlotCount(); ++slot)
        {
            FindThing({type, slot}) ? void() : Lay({type, slot}, Ring);
        }
    };
    Lay(Bag(0), Potion, 5);
    RightClick(PointAt(Bag(0)));
    RightClick(PointAt(Bag(1))); // before the answer
    // The two things must end in different slots, although the second was clicked before the first
    // had arrived.
    PlayUntil([] { return Describe(Stored(0)) == "8001x5" && FindThing(Stored(1)); });
    RightClick(PointAt(Stored(0)));
    PlayUntil([] { return Describe(Bag(0)) == "8001x5"; });
    EXPECT_EQ(Describe(Stored(0)), "");

    RightClick(PointAt(Reward(0)));
    // Which bag slot the reward goes to does not matter here, only that it leaves its place.
    PlayUntil([] { return !FindThing(Reward(0)); });
    RightClick(PointAt(Bag(0))); // he looks at his rewards, and it would go elsewhere
    // PointAt has left the window on the reward page, so neither this click nor the one before may
    // send anything.
    RightClick(PointAt(Quest(0)));
    // Gives a wrongly sent wish time to show itself, since there is no change to wait for.
    PlayFor(100);
    WaitForAnswers();
    EXPECT_EQ(Describe(Bag(0)) + Describe(Quest(0)), "8001x5101x1");

    fill(ContainerType::NormalBag);
    // PointAt also turns back to the normal page here. The bag is full while the storage still has
    // room, so the message can only be about the bag.
    RightClick(PointAt(Stored(1)));
    EXPECT_EQ(Told, GetMessageText("NBagFull"));
    fill(ContainerType::NormalStorage);
    RightClick(PointAt(Bag(0)));
    EXPECT_EQ(Told, GetMessageText("Storage_Full"));
    // With no free slot on the other side there is no answer to come, so a lock set here would
    // never be lifted.
    EXPECT_FALSE(FindThing(Bag(0))->IsLocked() || FindThing(Stored(1))->IsLocked());
}

TEST_F(StorageUITest, WhatHeLeavesIsThereInTheNextGame)
{
    const CurrencyManager& money = CurrencyManager::Instance();
    const uint32_t all = money.Get(Currency::Money);
    Click(Widget(DepositButton));
    Click(Widget(CounterMost));
    PressKey(VK_RETURN);
    PlayUntil([&] { return money.Get(Currency::StoredMoney) == all && money.Get(Currency::Money) == 0; });
    Click(Widget(DrawButton));
    PressKey('9');
    Click(Widget(CounterOk));
    PlayUntil([&] { return money.Get(Currency::Money) == 9; });
    // The widgets show the stored sum in three parts. With a hundred of one part to the next, 1 23
    // 36 is 12336, which is 12345 less the 9 he drew.
    EXPECT_EQ(Widget(111530).GetText() + u" " + Widget(111531).GetText() + u" " + Widget(111532).GetText(), u"1 23 36");
    Lay(Bag(0), Sword);
    RightClick(PointAt(Bag(0)));
    PlayUntil([] { return Describe(Stored(0)) == "20002x1"; });

    // The line is cut with the sword and the rest of the money in storage. The message box is
    // closed before he goes back in.
    Server.HangUp();
    PlayFor(100);
    GetMessageBox().Close();
    ReturnToWorld();
    PlayUntil([] { return Describe(Stored(0)) == "20002x1"; });
    PlayUntil([&] { return CurrencyManager::Instance().Get(Currency::StoredMoney) == all - 9; });
    // Contents and sum are known again without a visit, but the window stays shut until he talks
    // to the keeper.
    EXPECT_FALSE(IsOpen());
    PlayUntil(HasArrived);
    Open();
}

TEST_F(StorageUITest, HeIsAskedForNoMoreMoneyThanThereIsRoomFor)
{
    constexpr uint32_t most = CurrencyManager::MostMoney;
    const CurrencyManager& money = CurrencyManager::Instance();
    const uint32_t all = money.Get(Currency::Money);
    // Leaves room for exactly 7, so the button for the most must choose 7 although he carries
    // more. Stored money then stands at the limit and his purse at all - 7.
    World->Get<PracticePurse>().Earn(Currency::StoredMoney, most - 7);
    PlayUntil([&] { return money.Get(Currency::StoredMoney) == most - 7; });
    Click(Widget(DepositButton));
    Click(Widget(CounterMost));
    PressKey(VK_RETURN);
    PlayUntil([&] { return money.Get(Currency::StoredMoney) == most && money.Get(Currency::Money) == all - 7; });
}

// Whatever he is about: nothing leaves its place, and nothing stays held.
TEST_F(StorageUITest, ItEndsWithTheVisit)
{
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"he walks off", [] { ObjectWalk::Instance().WalkTo(MeadowPlaces::Keeper - glm::vec2(4, 12)); }},
        {"the keeper leaves", [this] { World->Get<PracticeNeighbours>().Hide(Keeper); }},
        {"he is elsewhere", [this] { World->MovePlayer(1, MeadowPlaces::Arrival); }},
        {"he closes it", [this] { Click(Widget(CloseButton)); }},
    };
    // Each deed is paired with each end, which makes eight rounds. Both leave something open that
    // the end of the visit has to clear away.
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"a thing in his hand",
         [this] {
             Drag(PointAt(Stored(0)), {730, 215});
         }},
        {"a number to choose", [this] { Click(Widget(DepositButton)); }},
    };
    for (const auto& [end, leave] : ends)
    {
        for (const auto& [deed, begin] : deeds)
        {
            SCOPED_TRACE(std::string(deed) + ", " + end);
            // Laying 0 empties the slot, so a round begins with exactly five potions whatever the
            // last one left.
            Lay(Stored(0), 0);
            Lay(Stored(0), Potion, 5);
            begin();
            EXPECT_TRUE(HandShow::Instance().IsHolding() || IsCounting());
            leave();
            PlayUntil([] { return !StorageManager::Instance().IsOpen(); });
            PlayFor(100);
            EXPECT_FALSE(StorageUI::Instance().IsShown() || IsCounting() || HandShow::Instance().IsHolding());
            // Hiding the window is not enough: the containers themselves must refuse a move once
            // the visit is over.
            EXPECT_EQ(ThingContainers::Instance().RequestMove(Stored(0), Stored(1)), ThingResult::Impossible);
            GoToKeeper();
            EXPECT_EQ(Describe(Stored(0)), "8001x5");
            // Needed after the last round as well, because the drag below starts from the open
            // window.
            Open();
        }
    }

    Drag(PointAt(Stored(0)), Ground);
    ClickAt(Ground);
    EXPECT_TRUE(IsAsked());
    // The question is still up when the visit ends, so saying yes to it afterwards must not throw
    // the potions away.
    World->Get<PracticeNeighbours>().Hide(Keeper);
    PlayUntil([] { return !StorageManager::Instance().IsOpen(); });
    PressKey(VK_RETURN); // he wants it gone all the same
    PlayFor(100);
    EXPECT_EQ(Describe(Stored(0)), "8001x5");
    EXPECT_FALSE(FindThing(Stored(0))->IsLocked());
}

TEST_F(StorageUITest, AnAnswerCountsAlsoWhenHeHasLeft)
{
    std::optional<NetMessage> wish;
    // The request is kept instead of answered, so the test can choose what happens before the
    // answer goes out.
    Server.On(TransferRequest::Identifier, [&](const NetMessage& request) { wish = request; });
    const auto ask = [&]
    {
        RightClick(PointAt(Stored(0)));
        PlayUntil(
            [&]
            {
                // The handler writes wish while the server runs, so the server is held still for
                // each look at it.
                const auto pause = Server.Pause();
                return wish.has_value();
            });
        EXPECT_TRUE(FindThing(Stored(0))->IsLocked());
    };
    const auto answer = [&]
    {
        const auto pause = Server.Pause();
        // The exchange empties wish as well. Otherwise the next ask would take the old request for
        // a new one and not wait.
        World->Answer(*std::exchange(wish, {}));
    };
    Lay(Bag(0), 0);
    Lay(Stored(0), Potion, 5);
    ask();
    Click(Widget(CloseButton));
    // The window is already closed, yet the move was granted and must still be carried out in both
    // containers.
    answer();
    PlayUntil([] { return Describe(Bag(0)) == "8001x5" && !FindThing(Stored(0)); });

    Open();
    Lay(Stored(0), Potion, 7);
    ask();
    // The keeper goes before the request is handled, which turns the same wish into a refusal. The
    // lock must then be lifted and all seven potions stay.
    World->Get<PracticeNeighbours>().Hide(Keeper); // so the server refuses
    PlayUntil([] { return !StorageManager::Instance().IsOpen(); });
    answer();
    PlayUntil([] { return !FindThing(Stored(0))->IsLocked(); });
    EXPECT_EQ(Describe(Stored(0)), "8001x7");
}
