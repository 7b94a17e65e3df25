/*
 * Runs the log against a clock set by hand and a temporary game folder, and reads back the files
 * or the error stream. The fixture fixes time zone and time first, because both show up in file
 * names and entries.
 */
#include "Lib_Base/Inc/Log.h"
#include "platform/Clock.h"
#include "platform/Files.h"
#include "tests/GameFolder.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace
{
constexpr int64_t Noon = 1715947815; // 2024-05-17 12:10:15

class LogTest : public testing::Test
{
protected:
    LogTest()
    {
        // The expected texts are in UTC, wherever the test runs.
        setenv("TZ", "UTC", 1);
        Clock::SetByHand(1, Noon);
    }

    GameFolder Folder;
};
}

TEST_F(LogTest, KeepsOneFileADayForEachCategory)
{
    LogSys("no folder, no file");
    EXPECT_FALSE(Files::Find("Log"));

    std::filesystem::create_directory("Log");
    LogSys("%s", "100% done");
    WriteLog("NET", "%d", 5);
    WriteLog(nullptr, "nothing");
    // Twelve hours in milliseconds: 12:10:15 becomes 00:10:15 of the next day, which starts a new
    // file.
    Clock::Advance(12 * 60 * 60 * 1000);
    LogSys("tomorrow");
    // The name counts years from 1900, so 2024 is 124, and pads neither month nor day.
    EXPECT_EQ(Files::ReadText("Log/SYS 124-5-17.log"), "100% done -- Fri May 17 12:10:15 2024\n\n");
    EXPECT_EQ(Files::ReadText("Log/NET 124-5-17.log"), "5 -- Fri May 17 12:10:15 2024\n\n");
    EXPECT_EQ(Files::ReadText("Log/SYS 124-5-18.log"), "tomorrow -- Sat May 18 00:10:15 2024\n\n");
}

TEST_F(LogTest, CutsLongMessagesBetweenCharacters)
{
    testing::internal::CaptureStderr();
    // The first character ends at byte 1022. The second would end at 1025, and is dropped whole
    // rather than split.
    LogSys("%s中文", std::string(1019, 'x').c_str());
    EXPECT_EQ(testing::internal::GetCapturedStderr(), std::string(1019, 'x') + "中\n");
}

TEST_F(LogTest, TextsFromOutsideAreOneHarmlessLine)
{
    testing::internal::CaptureStderr();
    LogSys("%s", "red \x1B[31m\r\nforged\x7F \u009B31m \x9B \u202Eturned\u2028end");
    // Control characters, the change of direction and the line separator become one blank each.
    // The single byte 9B is not valid UTF-8 and becomes U+FFFD, while U+009B is a proper control
    // character and becomes a blank.
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "red  [31m  forged   31m \uFFFD  turned end\n");
}

TEST_F(LogTest, AFloodHidesNoOtherLine)
{
    testing::internal::CaptureStderr();
    for (int i = 0; i < 20'000; ++i)
    {
        LogSys("flood %d", i);
        Clock::Advance(1000); // how fast the game's clock runs makes no difference
    }
    LogSys("an error");
    std::string log = testing::internal::GetCapturedStderr();
    EXPECT_GE(std::ranges::count(log, '\n'), 1001);
    EXPECT_LT(std::ranges::count(log, '\n'), 10'000);
    EXPECT_NE(log.find("some are left out"), log.npos);
    // The last message must stand on a line of its own, whole, although much of the flood before
    // it was left out.
    EXPECT_TRUE(log.ends_with("\nan error\n")) << log.substr(log.size() - 100);
}

TEST_F(LogTest, SetsAFullFileAside)
{
    constexpr size_t full = 20 * 1024 * 1024;
    constexpr size_t entry = std::string_view("x -- Fri May 17 12:10:15 2024\n\n").size();
    const char* daily = "Log/SYS 124-5-17.log";
    const char* aside = "SYS 124-5-17.121015.log";

    Folder.Write(daily, "");
    // An entry has 31 bytes. This one brings the file to one byte below 20 MiB, and it stays; the
    // next one reaches the limit exactly, and the file is moved.
    std::filesystem::resize_file(daily, full - entry - 1);
    LogSys("x");
    EXPECT_FALSE(Files::Find(aside));

    std::filesystem::resize_file(daily, full - entry);
    LogSys("x");
    EXPECT_EQ(std::filesystem::file_size(aside), full);
    EXPECT_FALSE(Files::Find(daily));
}

TEST_F(LogTest, TellsTheTimeAsANumber)
{
    EXPECT_EQ(GetTimeCode(TimeCode::CalendarSeconds), uint64_t(Noon));
    // The digits are 24 05 17 12 10. YearToDay instead counts from 1900: 124 05 17.
    EXPECT_EQ(GetTimeCode(TimeCode::YearToMinute), 2405171210u);
    EXPECT_EQ(GetTimeCode(TimeCode::YearToDay), 1240517u);
    EXPECT_EQ(GetTimeCode(TimeCode::TimeOfDay), 121015u);
    EXPECT_EQ(GetTimeCode(TimeCode::MonthToSecond), 517121015u);
}

TEST_F(LogTest, AFailedCheckIsReportedAndGoesOn)
{
    testing::internal::CaptureStderr();
    bool ready = false;
    int ran = 0;
    // While ready is false, each of the three checks leaves one line, and just the body of IF_NOT
    // runs. Once it is true, just the body of IF_OK does: 1 + 1000.
    ASSERT(ready);
    IF_NOT(ready)
    {
        ran += 1;
    }
    IF_OK(ready)
    {
        ran += 10;
    }
    ready = true;
    ASSERT(ready);
    IF_NOT(ready)
    {
        ran += 100;
    }
    IF_OK(ready)
    {
        ran += 1000;
    }
    EXPECT_EQ(ran, 1001);
    std::string lines = testing::internal::GetCapturedStderr();
    EXPECT_EQ(std::count(lines.begin(), lines.end(), '\n'), 3);
    EXPECT_TRUE(lines.starts_with("★ASSERT(ready)★in tests/Lib_Base/LogTest.cpp, ")) << lines;
}
