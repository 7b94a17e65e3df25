/*
 * Checks how times are read from text, shown, and kept in step with the server. The fixture fixes
 * the time zone, stops the clock at Morning and loads the message texts before each test, so the
 * results depend neither on the machine's zone nor on the hour of the run.
 */
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "platform/Clock.h"
#include "practice/folder/Content.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
constexpr int64_t Morning = 1230837845; // 2009-01-02 03:24:05, eight hours east of Greenwich

class TimeToolsTest : public testing::Test
{
protected:
    TimeToolsTest()
    {
        // In POSIX zone strings a minus sign means east of Greenwich, so this is UTC plus eight
        // hours.
        setenv("TZ", "CST-8", 1);
        Clock::SetByHand(1, Morning);
        CopyContent(TEST_FOLDER "/../practice/localization/Text", "L/Text");
        MessageTextManager::Instance().LoadAll("L");
    }

    GameFolder Folder;
};
}

TEST_F(TimeToolsTest, ParsesDatesAndDurations)
{
    EXPECT_EQ(TimeTools::ParseDateTimeText("2009-1-2 3:24:05"), Morning);
    EXPECT_EQ(TimeTools::ParseShortTime("2009,1,2,3,24,5"), Morning);
    // Month 13 of 2008 runs over into January 2009.
    EXPECT_EQ(TimeTools::ParseShortTime("2008,13,2,3,24,5"), Morning);
    // One day, two hours, three minutes and four seconds: 86400 + 7200 + 180 + 4.
    EXPECT_EQ(TimeTools::ParseDuration("0,0,1,2,3,4"), 93784);
    // A year counts as 365 days and a month as 30, and gaps count as zero.
    EXPECT_EQ(TimeTools::ParseDuration("1,1,,,,"), 395 * 86400);
    // Parts missing, left over, empty or signed, other separators and a doubled blank are each
    // refused with -1.
    for (const char* text : {"", "2009-1-2", "2009-1-2 3:24", "2009-1-2 3:24:5:6", "2009/1/2 3:24:5",
                             "2009-1-2 3:24:", "2009-1-2 3:24:-5", "-- ::", "2009-1-2  3:24:5"})
    {
        EXPECT_EQ(TimeTools::ParseDateTimeText(text), -1) << text;
    }
    // Both readers want exactly six parts, and take neither letters nor blanks in them.
    for (const char* text : {"", "0,0,1", "1,2,3,4,5,6,7", "1,2,3,4,5,x", "1, 2,3,4,5,6"})
    {
        EXPECT_EQ(TimeTools::ParseShortTime(text), -1) << text;
        EXPECT_EQ(TimeTools::ParseDuration(text), -1) << text;
    }
}

TEST_F(TimeToolsTest, ShowsTimes)
{
    EXPECT_EQ(TimeTools::FormatDateTime(Morning), u"2009-01-02 03:24:05");
    EXPECT_EQ(TimeTools::FormatTime(Morning), u"03:24:05");
    EXPECT_EQ(TimeTools::FormatHourMinute(Morning), u"3:24");
    EXPECT_EQ(TimeTools::FormatMinuteSecondWords(Morning), u"24 min 5 s");
    // The date is left out as long as the time falls on the clock's current day: 20 hours on is
    // 23:24 of the same day, 21 hours on is past midnight.
    EXPECT_EQ(TimeTools::FormatClock(Morning + 20 * 3600), u"23:24:05");
    EXPECT_EQ(TimeTools::FormatClock(Morning + 21 * 3600), u"2009-01-03 00:24:05");
    EXPECT_EQ(TimeTools::FormatDateTime(INT64_MAX), u"");
}

TEST_F(TimeToolsTest, ShowsDurations)
{
    EXPECT_EQ(TimeTools::FormatDurationClock(3725), u"1:02:05");
    EXPECT_EQ(TimeTools::FormatDurationClock(65), u"01:05");
    EXPECT_EQ(TimeTools::FormatDurationClock(-5), u"00:00");
    // The 100 seconds beyond two hours are dropped.
    EXPECT_EQ(TimeTools::FormatHoursWords(7300), u"2 h ");
    EXPECT_EQ(TimeTools::FormatDuration(3909), u"1 h 5 min 9 s");
    // A zero between two larger and smaller units is shown, but leading units that are zero are
    // not.
    EXPECT_EQ(TimeTools::FormatDuration(3609), u"1 h 0 min 9 s");
    EXPECT_EQ(TimeTools::FormatDuration(309), u"5 min 9 s");
    EXPECT_EQ(TimeTools::FormatDuration(0), u"0 s");
}

TEST_F(TimeToolsTest, FollowsTheServer)
{
    EXPECT_EQ(TimeTools::GetServerTime(), Morning);
    TimeTools::SetServerTime(Morning - 100);
    Clock::Advance(5000);
    // The server's time runs on with the clock: 100 seconds behind, plus the five that have
    // passed.
    EXPECT_EQ(TimeTools::GetServerTime(), Morning - 95);
}
