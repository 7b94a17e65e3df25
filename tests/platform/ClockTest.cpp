/*
 * Sets and advances the clock by hand first, and only then lets it run by itself, because exact
 * values hold only before that.
 */
#include "platform/Clock.h"

#include <gtest/gtest.h>

TEST(Clock, MovesByHand)
{
    Clock::SetByHand(0, 1000);
    EXPECT_EQ(Clock::Milliseconds(), 1u); // never 0
    Clock::Advance(999);
    EXPECT_EQ(Clock::CalendarSeconds(), 1000);
    Clock::Sleep(2001);
    // 1 + 999 + 2001.
    EXPECT_EQ(Clock::Milliseconds(), 3001u);
    EXPECT_EQ(Clock::CalendarSeconds(), 1003);

    Clock::RunByItself();
    EXPECT_GT(Clock::CalendarSeconds(), 1003);
    uint64_t before = Clock::Milliseconds();
    Clock::Sleep(2);
    EXPECT_GE(Clock::Milliseconds(), before + 2);
}
