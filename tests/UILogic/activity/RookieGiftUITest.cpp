/*
 * Checks the gifts that a new player gets one after the other, each after a while. The server
 * tells which gift is waiting and for how many seconds; the window counts down, large or small,
 * and offers its button when the time is up. A draw then waits for an answer, and its end decides
 * whether the button returns or the next gift follows. The first test plays this with the practice
 * server, the others tell states and answers by hand.
 */
#include "core/message/LongestAnswer.h"
#include "logic/activity/RookieGiftManager.h"
#include "logic/prologue/PrologueSceneManager.h"
#include "logic/world/map/MapManager.h"
#include "tests/records/TellGame.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/WorkGame.h"

namespace
{
constexpr uint32_t Potion = 8001;
constexpr int32_t Big = 300001, Smaller = 300003, BigTime = 300004, Message = 300005, Draw = 300006, Small = 300011,
                  SmallTime = 300013, Bigger = 300014;

class RookieGiftUITest : public SteppingScreen, public WorkGame
{
protected:
    // The button is on screen just when a gift can be drawn, so it stands for the whole state.
    bool IsReady() { return Widget(Draw).IsOnScreen(); }
    void AwaitGift()
    {
        PlayUntil([this] { return IsReady(); });
    }
    void TellGift(bool isWaiting, uint32_t number, uint32_t seconds)
    {
        TellGame(RookieGiftState{isWaiting, number, seconds});
        PlayFor(60);
    }
    void AnswerDraw(bool isGiven)
    {
        TellGame(RookieGiftAnswer{isGiven});
        PlayFor(60);
    }
};
}

TEST_F(RookieGiftUITest, AGiftComesAfterAWhileAndThenTheNext)
{
    PlayFor(60);
    // Kept as a copy, to see later that the text changes when the gift is ready.
    const std::u16string message = Read(Message);
    EXPECT_TRUE(Widget(Big).IsOnScreen());
    EXPECT_FALSE(IsReady());
    Click(Widget(Smaller));
    EXPECT_FALSE(Widget(Big).IsOnScreen());
    GoTo(MeadowPlaces::Arrival);
    EXPECT_TRUE(Widget(Small).IsOnScreen()) << "it stays small on the next map";
    PlayFor(20'000);
    // The gift that becomes ready opens the large window again, though he had made it small.
    AwaitGift();
    EXPECT_FALSE(Widget(Small).IsOnScreen());
    EXPECT_NE(Read(Message), message);
    Click(Widget(Smaller));
    GoTo(MeadowPlaces::Arrival);
    // Time enough for the window to open by itself again, which it must not do for a gift he has
    // already seen.
    PlayFor(2000);
    EXPECT_TRUE(Widget(Small).IsOnScreen()) << "he has seen it";
    Click(Widget(Bigger));
    EXPECT_TRUE(IsReady());

    const size_t slots = size_t(ThingContainers::Instance().Get(ContainerType::NormalBag).GetSlotCount());
    // A full bag stops the draw with a message, and the button comes back for another try.
    Carry(std::vector(slots, Make(Potion)));
    Press(Draw, "RG_drawNoBagSpace");
    AwaitGift();
    Carry({});
    const uint32_t money = GetMoney();
    Click(Widget(Draw));
    // The button goes with the click, before the server has answered.
    EXPECT_FALSE(IsReady());
    PlayUntil([] { return FindThing(Bag(0)) != nullptr; });
    // 100 is the 1 silver of the message below.
    PlayUntil([=] { return GetMoney() == money + 100; });
    EXPECT_NE(Told.find(GetMessageText("RG_drawSucceed")), Told.npos);
    // Money and thing are told in one sentence, so the pieces are joined before the search.
    EXPECT_NE(
        Told.find(GetMessageText("RG_Money") + u"1 silver" + GetMessageText("RG_draw") + FindThing(Bag(0))->GetName()),
        Told.npos);
    PlayFor(60);
    EXPECT_TRUE(Widget(Big).IsOnScreen());
    EXPECT_EQ(Read(BigTime), u"|cff00ff0005:00");
}

TEST_F(RookieGiftUITest, HeCanAskAgainUntilHeHasIt)
{
    TellGift(true, 1, 0);
    Keep(RookieGiftRequest::Identifier);
    const auto draw = [this]
    {
        AwaitGift();
        PlayFor(500);
        Click(Widget(Draw));
        EXPECT_EQ(TakeKept().GetData().size(), 6u);
        PlayFor(2000);
        EXPECT_FALSE(IsReady());
        // The button is hidden by now, so the manager is asked directly; it must hold back a
        // second request while the first is open.
        RookieGiftManager::Instance().RequestDraw(); // asks once
        PlayFor(100);
        EXPECT_FALSE(Kept);
    };
    draw();
    AnswerDraw(false);
    ExpectTold("RG_drawFail");
    draw();
    // Without an answer the wait runs out, and the button returns as it does after a refusal.
    PlayFor(LongestAnswer);
    draw();
    AnswerDraw(true);
    EXPECT_FALSE(Widget(Big).IsOnScreen());
    TellGift(true, 2, 0);
    TakeTold();
    // The first answer has settled gift 1. Repeated, it must neither tell anything nor use up gift
    // 2, which is ready by now.
    AnswerDraw(true); // again
    EXPECT_EQ(TakeTold(), u"");
    AwaitGift();
}

TEST_F(RookieGiftUITest, WhatTheServerTellsIsShown)
{
    // Hours appear when there are some: 3725 seconds are 1:02:05. The colour is green at 10
    // seconds and red at 9. UINT32_MAX is cut to 2147483647 seconds, which are 596523:14:07. Gifts
    // 1 and 2 are shown, while 0, 3 and UINT32_MAX count as no gift.
    const struct
    {
        bool IsWaiting;
        uint32_t Number, Seconds;
        const char16_t* Time; // null for no gift
    } cases[] = {
        {true, 2, 3725, u"|cff00ff001:02:05"},
        {true, 2, 10, u"|cff00ff0000:10"},
        {true, 1, 9, u"|cffff000000:09"},
        {true, 1, 0, u"|cffff000000:00"},
        {false, 1, 5, nullptr},
        {true, 1, UINT32_MAX, u"|cff00ff00596523:14:07"},
        {true, 3, 5, nullptr},
        {true, 0, 5, nullptr},
        {true, UINT32_MAX, 5, nullptr},
    };
    for (const auto& [isWaiting, number, seconds, time] : cases)
    {
        TellGift(isWaiting, number, seconds);
        EXPECT_EQ(Widget(Big).IsOnScreen(), time != nullptr) << number;
        if (time)
        {
            EXPECT_EQ(Read(BigTime), time);
            // At 0 the small window says that the gift is ready, where the large one shows 00:00
            // beside its button.
            EXPECT_EQ(Read(SmallTime), seconds == 0 ? u"|cff00ff00Ready" : time);
            EXPECT_EQ(IsReady(), seconds == 0);
        }
    }
}

TEST_F(RookieGiftUITest, NothingDisturbsTheStoryAtTheBeginning)
{
    const auto enter = [this](int32_t map)
    {
        World->MovePlayer(uint16_t(map), MeadowPlaces::Arrival);
        // The gift is told after the arrival, so that the new map and not the old one decides
        // whether it is shown.
        PlayUntil([=] { return MapManager::Instance().GetCurMapID() == map; });
        PlayFor(1000);
        TellGift(true, 1, 0);
        PlayFor(100);
        return Widget(Big).IsOnScreen();
    };
    // Both maps get the same ready gift, so the map alone makes the difference.
    EXPECT_FALSE(enter(PrologueSceneManager::Map));
    EXPECT_TRUE(enter(1));
}
