/*
 * Checks when an activity is open, given its weekdays, its hours and a look ahead of some hours.
 * The fixture sets time zone, local clock and server time by hand, builds an activity and asks
 * whether it is open. The cases cover hours that run over midnight, zones far apart, the days on
 * which the clock changes, and a local clock that differs from the server's.
 */
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/activity/ActivityTable.h"
#include "platform/Clock.h"

#include <gtest/gtest.h>

namespace
{
// One bit for each weekday, from Sunday in bit 0 to Saturday in bit 6. EachDay is the sum of all
// seven.
constexpr uint8_t Sunday = 1, Friday = 32, Saturday = 64, EachDay = 127;
// As an end, Midnight is not later than the begin, so the hours run into the next day, while
// EndOfDay closes the same day.
constexpr TimeOfDay Midnight{0, 0}, EndOfDay{24, 0};

class ActivityTimesTest : public testing::Test
{
protected:
    // The server time is shared by the whole process, so a time set here would otherwise last into
    // later tests.
    ~ActivityTimesTest() override { TimeTools::SetServerTime(TimeTools::Now()); }

    static void SetTime(const char* zone, const char* time, int64_t serverIsAhead = 0)
    {
        // The zone has to be set before the text is parsed, as the text is meant as local time in
        // that zone.
        setenv("TZ", zone, 1);
        const int64_t seconds = TimeTools::ParseDateTimeText(time);
        ASSERT_NE(seconds, -1);
        // Only the local clock is moved back by the difference. The server time stays what the
        // text says.
        Clock::SetByHand(1, seconds - serverIsAhead);
        TimeTools::SetServerTime(seconds);
    }
    static ActivityRecord Make(uint8_t days, TimeOfDay begin, TimeOfDay end)
    {
        ActivityRecord activity;
        activity.WeekDay = days;
        activity.BeginTime = begin;
        activity.EndTime = end;
        return activity;
    }
};
}

// The 2nd of January 2009 was a Friday. What counts is the clock on the player's wall, wherever it hangs.
TEST_F(ActivityTimesTest, ItIsOpenByThePlayersCalendar)
{
    // A begin belongs to the hours and an end does not: 9:05:00 is open, 21:30:00 is closed. With
    // two hours ahead, 7:05 is the first minute that reaches 9:05, and 19:30 the last that still
    // reaches 21:30. The look ahead may cross midnight: on Friday at 22:30 it finds Saturday's
    // 0:30. A whole day, from 0:00 to 24:00, still counts at 23:00.
    const struct
    {
        const char* Time;
        uint8_t Days;
        TimeOfDay Begin, End;
        uint8_t WithinHours;
        bool IsOpen;
    } cases[] = {
        {"2009-1-2 9:4:59", EachDay, {9, 5}, {21, 30}, 0, false},
        {"2009-1-2 9:5:0", EachDay, {9, 5}, {21, 30}, 0, true},
        {"2009-1-2 21:29:59", EachDay, {9, 5}, {21, 30}, 0, true},
        {"2009-1-2 21:30:0", EachDay, {9, 5}, {21, 30}, 0, false},
        {"2009-1-2 12:0:0", Saturday, {9, 5}, {21, 30}, 0, false},
        // Over midnight it belongs to the day on which it began, also from one week to the next.
        {"2009-1-2 19:59:0", Friday, {20, 0}, {1, 0}, 0, false},
        {"2009-1-2 23:59:0", Friday, {20, 0}, {1, 0}, 0, true},
        {"2009-1-3 0:59:0", Friday, {20, 0}, {1, 0}, 0, true},
        {"2009-1-3 1:0:0", Friday, {20, 0}, {1, 0}, 0, false},
        {"2009-1-2 0:30:0", Friday, {20, 0}, {1, 0}, 0, false},
        {"2009-1-4 0:30:0", Saturday, {20, 0}, {1, 0}, 0, true},
        {"2009-1-4 0:30:0", Sunday, {20, 0}, {1, 0}, 0, false},
        {"2009-1-5 0:30:0", Sunday, {20, 0}, {1, 0}, 0, true},
        {"2009-1-2 23:59:0", Friday, {20, 0}, Midnight, 0, true},
        {"2009-1-3 8:59:0", Friday, {9, 0}, {9, 0}, 0, true},
        // Soon: it begins before the two hours are over, and ends after them.
        {"2009-1-2 7:4:0", Friday, {9, 5}, {21, 30}, 2, false},
        {"2009-1-2 7:5:0", Friday, {9, 5}, {21, 30}, 2, true},
        {"2009-1-2 19:30:0", Friday, {9, 5}, {21, 30}, 2, true},
        {"2009-1-2 19:31:0", Friday, {9, 5}, {21, 30}, 2, false},
        {"2009-1-2 23:0:0", Friday, {20, 0}, {1, 0}, 2, true},
        {"2009-1-2 23:1:0", Friday, {20, 0}, {1, 0}, 2, false},
        {"2009-1-2 22:29:0", Saturday, {0, 30}, {8, 0}, 2, false},
        {"2009-1-2 22:30:0", Saturday, {0, 30}, {8, 0}, 2, true},
        {"2009-1-3 23:0:0", Sunday, Midnight, EndOfDay, 2, true},
        {"2009-1-3 23:0:0", Saturday, Midnight, EndOfDay, 2, true},
        {"2009-1-3 0:0:0", Friday, Midnight, EndOfDay, 2, false},
    };
    // In these names the sign is turned round: CST-8 is eight hours ahead of UTC, PST8PDT eight
    // behind. The last one is off by a quarter of an hour as well.
    for (const char* zone : {"UTC0", "CST-8", "PST8PDT", "<+1345>-13:45"})
    {
        for (const auto& [time, days, begin, end, withinHours, isOpen] : cases)
        {
            SetTime(zone, time);
            EXPECT_EQ(Make(days, begin, end).IsOpen(withinHours), isOpen)
                << zone << ", " << time << ", " << begin.GetMinutes();
        }
    }
}

TEST_F(ActivityTimesTest, EachDayHasItsBit)
{
    for (int day = 0; day < 7; ++day)
    {
        // The 4th of January 2009 was a Sunday, so day 0 goes with bit 0 and day 6, the 10th, with
        // bit 6.
        SetTime("CST-8", Format("2009-1-%d 12:0:0", 4 + day).c_str());
        // Bit 7 belongs to no weekday, and an activity that has only this one stays closed.
        for (int bit = 0; bit < 8; ++bit)
        {
            EXPECT_EQ(Make(uint8_t(1 << bit), Midnight, EndOfDay).IsOpen(), bit == day) << day;
        }
    }
}

// At two, the clock is put on three in spring; at three, it is put back to two in autumn.
TEST_F(ActivityTimesTest, TwoHoursAreTwoHoursWhenTheClockChanges)
{
    constexpr const char* zone = "CET-1CEST,M3.5.0,M10.5.0/3";
    const ActivityRecord early = Make(EachDay, {4, 0}, {8, 0});
    // One hour after 1:00 the clock shows 3:00, and after two hours 4:00, just when the activity
    // begins. From 0:59 it gets only to 3:59.
    SetTime(zone, "2009-3-29 1:0:0");
    EXPECT_TRUE(early.IsOpen(2));
    SetTime(zone, "2009-3-29 0:59:0");
    EXPECT_FALSE(early.IsOpen(2));
    // Two hours after 1:30 the clock shows 2:30 for the second time, still before three. Adding
    // two to the hour would give 3:30 and open it wrongly.
    SetTime(zone, "2009-10-25 1:30:0");
    EXPECT_FALSE(Make(EachDay, {3, 0}, {8, 0}).IsOpen(2));
}

TEST_F(ActivityTimesTest, TheServersClockCounts)
{
    const ActivityRecord evening = Make(Saturday, {20, 0}, {22, 0});
    // The local clock then shows Saturday evening, Friday evening, Sunday evening and Saturday at
    // 16:00. By itself, it would open the activity only in the first case.
    for (const int64_t ahead : {0, 86'400, -86'400, 5 * 3600})
    {
        SetTime("CST-8", "2009-1-3 21:0:0", ahead);
        EXPECT_TRUE(evening.IsOpen()) << ahead;
    }
}
