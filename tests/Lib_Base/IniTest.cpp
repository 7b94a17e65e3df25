/*
 * Writes small ini files into a temporary folder and compares what CIni returns as text and as
 * number, and what it reports.
 */
#include "Lib_Base/Inc/Ini.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

TEST(Ini, ReadsSectionsAndKeys)
{
    GameFolder folder;
    folder.Write("config.ini", "early=1\n"
                               "[SYSTEM]\nLOST=1\n"
                               "[SERVER] rest\r\nIP = 10.0.0.1\r\nPORT=\t-7001x\r\nx=\r\nxy=\r\n"
                               "[SYSTEM]\nSCREENWIDTH = 1280 ; wide\nSCREENWIDTH\t= 1024 ; wide\n; c=1\n/c=2\n e=3\n"
                               "[open=4\nName=\xD6\xD0[\xCE\xC4]\nHuge=99999999999\n"
                               "[ Blank ]\na=1\n[]\nb=2\n[Last]\nz=9");
    sbase::CIni ini("./config.ini", false);
    struct Case
    {
        const char* Section;
        const char* Key;
        const char* Text;
        int32_t Number;
    };
    // What is expected of repeats and odd lines. The later [SYSTEM] replaces the earlier one as a
    // whole, so LOST is gone, and the later SCREENWIDTH wins. A comment behind a value is cut off,
    // but the blank before it stays. "[open" has no closing bracket and is a key, and "[]" ends
    // the section before it. Numbers stop at the first character that does not fit, as in -7001x,
    // and are capped at INT32_MAX.
    const Case cases[] = {
        {"SERVER", "IP", "10.0.0.1", 10},
        {"SERVER", "PORT", "-7001x", -7001},
        {"SERVER", "x", "NULL", 0},
        {"SERVER", "xy", "", 0},
        {"SYSTEM", "SCREENWIDTH", "1024 ", 1024},
        {"SYSTEM", "LOST", "NULL", 0},
        {"SYSTEM", "; c", "NULL", 0},
        {"SYSTEM", "/c", "NULL", 0},
        {"SYSTEM", " e", "NULL", 0},
        {"SYSTEM", "[open", "4", 4},
        {"SYSTEM", "Name", "中[文]", 0},
        {"SYSTEM", "Huge", "99999999999", INT32_MAX},
        {" Blank ", "a", "1", 1},
        {"Blank", "a", "NULL", 0},
        {" Blank ", "b", "NULL", 0},
        {"Last", "z", "9", 9},
        {"", "early", "NULL", 0},
    };
    for (const Case& c : cases)
    {
        // Names the key in a failure, since all cases share the same two checks.
        SCOPED_TRACE(c.Key);
        EXPECT_EQ(ini.GetString(c.Section, c.Key), c.Text);
        EXPECT_EQ(ini.GetInt(c.Section, c.Key), c.Number);
    }
}

// As most editors store it, some with a mark in front.
TEST(Ini, MayBeInUtf8)
{
    GameFolder folder;
    // Without the mark, the bytes themselves have to show that this is UTF-8.
    for (const char* mark : {"", "\xEF\xBB\xBF"})
    {
        folder.Write("config.ini", std::string(mark) + "[SYSTEM]\nName=云\nSOUND=1\n");
        const sbase::CIni ini("config.ini", false);
        EXPECT_EQ(ini.GetString("SYSTEM", "Name"), "云");
        EXPECT_EQ(ini.GetInt("SYSTEM", "SOUND"), 1);
    }
}

TEST(Ini, SaysWhatIsMissingOnlyWhenAsked)
{
    GameFolder folder;
    folder.Write("a.ini", "[S]\nkey=1\n");
    auto lines = [](bool report)
    {
        testing::internal::CaptureStderr();
        sbase::CIni("none.ini", report).GetInt("S", "key");
        sbase::CIni("a.ini", report).GetInt("S", "other");
        return testing::internal::GetCapturedStderr();
    };
    EXPECT_EQ(lines(false), "");
    // The missing file gives two lines, the missing key one.
    EXPECT_EQ(lines(true), "none.ini open error.\nsection[S] not found in none.ini!\n"
                           "section[S], index[other] not found in a.ini!\n");
}
