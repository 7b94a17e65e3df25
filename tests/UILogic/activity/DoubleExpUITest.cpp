/*
 * Checks the time in which experience counts double, from the window's buttons to the gain from a
 * fight. The manager holds the state that the server tells, in seconds, and the window shows it in
 * minutes. Some tests let the practice server run the time; the last one tells states by hand, to
 * reach values that play would not bring about soon.
 */
#include "logic/activity/DoubleExpManager.h"
#include "practice/server/Fighters.h"
#include "tests/records/TellGame.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/activity/DoubleExpUI.h"

namespace
{
constexpr uint32_t FirstWolf = 3001;
constexpr int32_t MapButton = 900513, Own = 363101, Given = 363102, Total = 363103, Start = 363104, Stop = 363105;

class DoubleExpUITest : public SteppingScreen, public WorkGame
{
protected:
    static void TellState(bool isOn, int32_t own, int32_t given) { TellGame(DoubleExpState{isOn, own, given}); }
};
}

TEST_F(DoubleExpUITest, TimeRunsWhileItIsOn)
{
    const DoubleExpManager& time = DoubleExpManager::Instance();
    Click(Widget(MapButton));
    // 600 seconds of his own, none given, and their sum.
    EXPECT_EQ(ReadAll({Own, Given, Total}), u"10 min  0 min  10 min ");
    EXPECT_FALSE(Widget(Stop).IsEnable());
    Click(Widget(Start));
    PlayUntil([&] { return time.IsOn(); });
    PlayFor(60'000);
    EXPECT_EQ(time.GetUserTime(), 540u);
    EXPECT_EQ(ReadAll({Own, Given, Total}), u"9 min  0 min  9 min ");
    EXPECT_FALSE(Widget(Start).IsEnable());
    Click(Widget(Stop));
    PlayUntil([&] { return !time.IsOn(); });
    const uint32_t left = time.GetUserTime();
    EXPECT_EQ(left, 540u);
    // Longer than a minute, so that time running on after the stop would show, as 470 instead of
    // 540.
    PlayFor(70'000);
    EXPECT_EQ(time.GetUserTime(), left);
}

TEST_F(DoubleExpUITest, AFightCountsTwice)
{
    uint32_t wolf = FirstWolf;
    const auto kill = [&]
    {
        const uint32_t before = GetHero().GetExp();
        // Each call takes the next wolf, 3001 and then 3002, since the first is dead by the second
        // call.
        World->Get<PracticeFighters>().Hurt(wolf++, UINT32_MAX);
        PlayUntil([=] { return GetHero().GetExp() != before; });
        return GetHero().GetExp() - before;
    };
    const uint32_t once = kill();
    DoubleExpManager::Instance().RequestStart();
    PlayUntil([] { return DoubleExpManager::Instance().IsOn(); });
    EXPECT_EQ(kill(), 2 * once);
}

TEST_F(DoubleExpUITest, WhoHasNoTimeReadsIt)
{
    Click(Widget(MapButton));
    Keep(BeginDoubleExpRequest::Identifier);
    TellState(false, 0, 0);
    PlayFor(60);
    Press(Start, "DE_NoTime");
    // With no time left the click ends in a message and no request goes out.
    EXPECT_FALSE(Kept);
    TellState(false, -5, 1); // a minute that has begun counts
    EXPECT_EQ(ReadAll({Own, Given, Total}), u"0 min  1 min  1 min ");
    // Given time is enough to begin, even with none of his own.
    Click(Widget(Start));
    EXPECT_TRUE(TakeKept().As<BeginDoubleExpRequest>());
    // 2147483647 seconds are 35791394 minutes and 7 seconds, rounded up. The total is rounded
    // after adding: 4294967294 seconds, more than an int32_t holds, make 71582789 minutes and not
    // twice 35791395.
    TellState(true, INT32_MAX, INT32_MAX);
    EXPECT_EQ(ReadAll({Own, Given, Total}), u"35791395 min  35791395 min  71582789 min ");
    TellGame(DoubleExpUsedUp());
    ExpectTold("DE_NoTimeClose");
}
