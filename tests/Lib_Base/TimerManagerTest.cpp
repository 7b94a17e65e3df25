/*
 * Checks timers that call back and countdowns that are asked, on a clock that moves only by hand.
 * Run advances it in steps of 50 ms with one Update after each, and Window notes each call as
 * identifier=userValue, so one string shows what was called and in which order. Timers belong to a
 * pair of window and identifier, and an Act may add, remove or destroy them in the middle of an
 * Update.
 */
#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "platform/Clock.h"

#include <functional>
#include <gtest/gtest.h>
#include <memory>
#include <string>

namespace
{
struct Window : ITimer
{
    void OnTimer(int32_t identifier, uintptr_t userValue) override
    {
        Calls += std::to_string(identifier) + '=' + std::to_string(userValue) + ' ';
        Act(identifier);
    }

    std::string Calls;
    std::function<void(int32_t)> Act = [](int32_t) {};
};

class TimerManagerTest : public testing::Test
{
protected:
    TimerManagerTest() { Clock::SetByHand(1000, 1'700'000'000); }

    // What was called in slow ticks 50 ms apart, over that time.
    std::string Run(uint32_t milliseconds)
    {
        // Drops the calls of an earlier run, so each result covers its own span only.
        First.Calls.clear();
        for (uint32_t time = 0; time < milliseconds; time += 50)
        {
            Clock::Advance(50);
            Timers.Update();
        }
        return First.Calls;
    }

    TimerManager& Timers = TimerManager::Instance();
    Window First;
};
}

TEST_F(TimerManagerTest, CallsOnceOrAgainAndAgain)
{
    Timers.AddTimer(&First, 1, 100, false, 5);
    Timers.AddTimer(&First, 2, 60, true, 6);
    Timers.AddTimer(&First, 3, 50, true, 7);
    // The same window and identifier again replace the timer: 3 is now called once after 150 ms
    // with 8, no longer every 50 ms with 7.
    Timers.AddTimer(&First, 3, 150, false, 8);
    // The next 60 ms count from the call and not from when it was due. Timer 2 is due at 60 and
    // called in the tick at 100, then due at 160 and called at 200, then at 300: three calls, not
    // five.
    EXPECT_EQ(Run(300), "1=5 2=6 3=8 2=6 2=6 ");
}

TEST_F(TimerManagerTest, ATimerChangesItselfAndOthersInsideItsCall)
{
    Timers.AddTimer(&First, 1, 50, false, 0);
    Timers.AddTimer(&First, 2, 50, true, 0);
    Timers.AddTimer(&First, 3, 50, true, 0);
    First.Act = [&](int32_t identifier)
    {
        if (identifier == 1)
        {
            Timers.AddTimer(&First, 1, 100, false, 1); // again
            Timers.RemoveTimer(&First, 3);
            // Ninety timers join while Update is at work, which must still go on to timer 2
            // afterwards. None of them is due within this run.
            for (int32_t added = 10; added < 100; ++added)
            {
                Timers.AddTimer(&First, added, 10000, false, 0);
            }
        }
        if (identifier == 2)
        {
            Timers.RemoveTimer(&First, 2);
        }
    };
    // Timer 3 was due in the same tick but is removed before its turn. Timer 1 comes back 100 ms
    // after its first call, at 150.
    EXPECT_EQ(Run(200), "1=0 2=0 1=1 ");
}

TEST_F(TimerManagerTest, TheCalendarDoesNotMatter)
{
    Timers.AddTimer(&First, 1, 100, false, 0);
    CountDownTimer seconds;
    seconds.Start(1);
    // Only the calendar jumps; the milliseconds, by which timers and countdowns run, stay as they
    // are.
    Clock::SetByHand(Clock::Milliseconds(), 0);
    EXPECT_EQ(Run(50), "");
    Clock::SetByHand(Clock::Milliseconds(), 2'000'000'000);
    EXPECT_FALSE(seconds.IsTimeUp());
    EXPECT_EQ(Run(50), "1=0 ");
}

TEST_F(TimerManagerTest, WhoEndsIsNotCalled)
{
    auto second = std::make_unique<Window>();
    Timers.AddTimer(&First, 1, 50, false, 0);
    Timers.AddTimer(second.get(), 1, 50, true, 0);
    // Both are due in the same tick, so the second window ends just before its own turn and its
    // timer must go with it.
    First.Act = [&](int32_t) { second.reset(); };
    EXPECT_EQ(Run(100), "1=0 ");
    Timers.AddTimer(&First, 1, 50, true, 0);
    Timers.Clear();
    EXPECT_EQ(Run(100), "");
}

TEST_F(TimerManagerTest, ACountDownRunsOutOnce)
{
    CountDownTimer timer(30);
    // A length alone does not start the countdown: its time is up, yet there is no end to report
    // until Restart makes the 30 seconds run.
    EXPECT_TRUE(timer.IsTimeUp());
    EXPECT_FALSE(timer.CheckTimeUp());
    timer.Restart();
    Clock::Advance(10'000);
    EXPECT_EQ(timer.GetRemaining(), 20);
    Clock::Advance(19'999);
    EXPECT_FALSE(timer.CheckTimeUp());
    Clock::Advance(1);
    EXPECT_TRUE(timer.CheckTimeUp());
    // CheckTimeUp reports an end once, while IsTimeUp can be asked again and again.
    EXPECT_FALSE(timer.CheckTimeUp());
    EXPECT_EQ(timer.GetRemaining(), 0);
    timer.Start(0);
    EXPECT_TRUE(timer.CheckTimeUp());
}

TEST_F(TimerManagerTest, AllSecondsChangeTogether)
{
    // Each pair is a start and the moment of the first change, in milliseconds. Countdowns change
    // on the clock's whole seconds, and the start is rounded to the nearest one: 499 counts as 0
    // and changes at 1000, 500 counts as 1000 and changes at 2000. So a countdown may be up to
    // half a second shorter or longer than asked.
    for (auto [start, firstChange] : {std::pair(1, 1000), {499, 1000}, {500, 2000}, {5000, 6000}, {5999, 7000}})
    {
        Clock::SetByHand(start, 0);
        CountDownTimer seconds;
        CMSTimer exact;
        seconds.Start(10);
        exact.Start(10'000);
        for (int now = start; now < start + 12'000; ++now, Clock::Advance(1))
        {
            // With a first change at 1000, the time 2500 gives 1500 / 1000 + 1 = 2 changes, so 8
            // of the 10 seconds remain.
            int changes = now < firstChange ? 0 : (now - firstChange) / 1000 + 1;
            ASSERT_EQ(seconds.GetRemaining(), std::max(10 - changes, 0)) << start << ' ' << now;
            // The millisecond timer is not rounded and counts from its exact start.
            ASSERT_EQ(exact.GetRemaining(), std::max(10'000 - (now - start), 0)) << start << ' ' << now;
        }
    }
}

// One timer says when to look at another.
TEST_F(TimerManagerTest, NoSecondIsSkipped)
{
    CountDownTimer seconds;
    CountDownTimer look;
    seconds.Start(60);
    Clock::Advance(730);
    look.Start(1);
    // Steps of 70 ms do not divide a second evenly, so the moments of looking shift against the
    // whole seconds.
    for (int32_t shown = 60; shown > 0; Clock::Advance(70))
    {
        if (look.CheckTimeUp())
        {
            EXPECT_EQ(seconds.GetRemaining(), --shown);
            look.Start(1);
        }
    }
}
