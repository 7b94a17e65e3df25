/*
 * Checks the text helpers with what content files hold: numbers with blanks, signs or trailing
 * letters, lists with gaps, colours, display widths and printf formats. Text without a readable
 * number gives zero instead of an error, and a format that does not fit its arguments still gives
 * a text.
 */
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"

#include <gtest/gtest.h>

TEST(Strings, ParsesNumbersAsContentWritesThem)
{
    struct Case
    {
        const char* Text;
        int32_t Integer;
        float Float;
    };
    // Reading stops at the first character that does not fit, so 1e3 is 1 as an integer and 1000
    // as a float. A word such as infantry is not taken for infinity, and integers out of range
    // become the nearest limit.
    const Case cases[] = {
        {"", 0, 0},
        {" \t+42x", 42, 42},
        {"-7.5,1", -7, -7.5f},
        {"x1", 0, 0},
        {"infantry", 0, 0},
        {"+-3", 0, 0},
        {"1e3", 1, 1000},
        {"99999999999", INT32_MAX, 1e11f},
        {"-99999999999", INT32_MIN, -1e11f},
        {"1e-99", 1, 0},
    };
    for (const Case& c : cases)
    {
        SCOPED_TRACE(c.Text);
        EXPECT_EQ(ToInt(c.Text), c.Integer);
        EXPECT_FLOAT_EQ(ToFloat(c.Text), c.Float);
    }
    EXPECT_EQ(ParseCommaList(""), std::vector<int32_t>());
    // A gap counts as zero, and so does the end after the last comma, which keeps the others at
    // their positions.
    EXPECT_EQ(ParseCommaList("1,,2 ,x,"), (std::vector<int32_t>{1, 0, 2, 0, 0}));
    EXPECT_EQ(ParseCommaFloatList(",5.5"), (std::vector<float>{0, 5.5f}));
    EXPECT_EQ(ParseColor(" FF8fE623"), 0xFF8FE623);
    EXPECT_EQ(ParseColor("0xFFC0C0C0"), 0xFFC0C0C0);
    EXPECT_EQ(ParseColor("red"), 0u);
}

TEST(Strings, SplitsAtEveryDelimiter)
{
    using Pieces = std::vector<std::string_view>;
    // Unlike the number lists, this drops empty pieces.
    EXPECT_EQ(SplitString("12,7;,x y,", ",;"), (Pieces{"12", "7", "x y"}));
    EXPECT_EQ(SplitString(",,", ","), Pieces());
    EXPECT_EQ(SplitString("whole", ""), Pieces{"whole"});
}

TEST(Strings, WidthCountsChineseCharactersTwice)
{
    EXPECT_EQ(GetTextDisplayWidth(u"中文字ab"), 8u);
}

TEST(Format, FollowsPrintf)
{
    EXPECT_EQ(Format("%d-%s", 7, "x"), "7-x");
    EXPECT_EQ(Format(u"%s: %02d:%-3d|%5s|%.1s|%%", std::u16string(u"时"), 5, 6, u"ab", u"cd"), u"时: 05:6  |   ab|c|%");
    // The argument's own width counts: an int8_t of -1 gives ff, not ffffffff.
    EXPECT_EQ(Format("%.2f %x %u %08X %I64u", 1.005f, int8_t(-1), -1, 0xABCu, uint64_t(-1)),
              "1.00 ff 4294967295 00000ABC 18446744073709551615");
}

// Formats come from content files and may not fit their arguments.
TEST(Format, CannotBeMisled)
{
    // The argument's type decides how it is shown, not the letter in the format.
    EXPECT_EQ(Format("%s %d %f", 5, "five", 5), "5 five 5.000000");
    // A placeholder that is unknown, or has no argument left, stays in the text as written.
    EXPECT_EQ(Format("%d %n %q %", 1), "1 %n %q %");
    EXPECT_EQ(Format("%d and %5.2s", 1), "1 and %5.2s");
    EXPECT_EQ(Format("%999999999d", 1).size(), 200u);
    // Width and precision end at 200. 1e308 has 309 digits, so with the point and 200 decimals
    // that makes 510.
    EXPECT_EQ(Format("%.999999999f", 1e308).size(), 510u);
}
