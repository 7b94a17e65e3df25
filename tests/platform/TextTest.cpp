/*
 * Checks the conversions between UTF-8, UTF-16 and GBK both ways, for whole text and for broken
 * sequences, which must become replacement characters and not vanish.
 */
#include "platform/Text.h"

#include <gtest/gtest.h>

TEST(Text, ConvertsBothWays)
{
    struct Case
    {
        const char* Utf8;
        const char16_t* Wide;
        const char* Gbk;
    };
    const Case cases[] = {
        {"", u"", ""},
        {"plain", u"plain", "plain"},
        {"中文 game", u"中文 game", "\xD6\xD0\xCE\xC4 game"},
    };
    for (const Case& c : cases)
    {
        EXPECT_EQ(Utf8ToWide(c.Utf8), c.Wide);
        EXPECT_EQ(WideToUtf8(c.Wide), c.Utf8);
        EXPECT_EQ(AnsiToWide(c.Gbk), c.Wide);
        EXPECT_EQ(WideToAnsi(c.Wide), c.Gbk);
    }
    EXPECT_EQ(WideToUtf8(u"a😀é"), "a😀é");
    EXPECT_EQ(Utf8ToWide("a😀é"), u"a😀é");
    EXPECT_EQ(WideToAnsi(u"a😀b"), "a?b");

    // Longer than any block of a conversion, with characters across the ends of blocks.
    std::u16string longText = u"x";
    // The leading x shifts the two-byte GBK characters to odd offsets, so that blocks of an even
    // size end inside one. The text takes 10001 bytes in GBK and 15001 in UTF-8.
    for (int i = 0; i < 5000; ++i)
    {
        longText += u"中";
    }
    EXPECT_EQ(AnsiToWide(WideToAnsi(longText)), longText);
    EXPECT_EQ(Utf8ToWide(WideToUtf8(longText)), longText);
}

TEST(Text, ReplacesBrokenSequences)
{
    EXPECT_EQ(Utf8ToWide("a\xE4\xB8"), u"a\xFFFD\xFFFD");         // cut
    EXPECT_EQ(Utf8ToWide("\xC0\x80z"), u"\xFFFD\xFFFDz");         // longer than needed
    EXPECT_EQ(Utf8ToWide("\xED\xA0\x80"), u"\xFFFD\xFFFD\xFFFD"); // half of a pair
    // Given as numbers, since in a literal the b would be read as one more digit of the escape.
    const char16_t lone[] = {u'a', 0xD83D, u'b', 0};
    EXPECT_EQ(WideToUtf8(lone), "a\xEF\xBF\xBD"
                                "b");
    EXPECT_EQ(AnsiToWide("a\xD6"), u"a\xFFFD");
    EXPECT_EQ(WithoutCutSequence("a\xE4\xB8"), "a");
    EXPECT_EQ(WithoutCutSequence("中"), "中");
}
