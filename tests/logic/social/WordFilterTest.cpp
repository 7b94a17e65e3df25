/*
 * Loads a list of forbidden words from a temporary game folder and checks that masking a text and
 * merely asking about it agree. A percent sign in the list joins parts that must all occur, in
 * whatever order.
 */
#include "logic/social/WordFilter.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

TEST(WordFilter, FindsForbiddenWordsWhereverTheyStand)
{
    GameFolder folder;
    folder.Write("Settings/Sys/Filter.dat", "\xEF\xBB\xBF" // as some editors begin a file
                                            "ab\r\nred%fox 坏人\n% %x one%two one%three x%x "
                                            "01234567890123456789012345678云云");
    WordFilter filter;
    struct Case
    {
        const char16_t *Text, *Replaced;
    };
    // Line breaks do not split a word but spaces do. Each Chinese character gives three stars, as
    // many as its UTF-8 bytes, and the long word matches by its first 29 characters. A well-formed
    // link is left as it is.
    const Case cases[] = {
        {u"", u""},
        {u"a b", u"a b"},
        {u"xaby abab", u"x**y ****"},
        {u"a\r\nb", u"**"},
        {u"red", u"red"},
        {u"fox, red", u"***, ***"},
        {u"red 云 fox", u"*** 云 ***"},
        {u"one three", u"*** *****"},
        {u"x", u"x"},
        {u"xyx", u"*y*"},
        {u"一坏人云", u"一******云"},
        {u"{ab|c2} ab", u"{ab|c2} **"},
        {u"red {fox|c25ffffff|cffffffff}", u"red {fox|c25ffffff|cffffffff}"},
        {u"{ab} {ab|} {ab|&} {ab|c}", u"{**} {**|} {**|&} {**|c}"}, // no links
        {u"{ab|c2", u"{**|c2"},
        {u"{ab|c2{ab|c2}", u"{**|c2{ab|c2}"},
        {u"} {ab", u"} {**"},
        {u"01234567890123456789012345678水", u"*****************************水"},
    };
    for (const Case& c : cases)
    {
        EXPECT_EQ(filter.Replace(c.Text), c.Replaced);
        std::u16string line = c.Text;
        // Replace drops control characters, so they go here too; what still differs is then the
        // masking alone.
        std::erase_if(line, [](char16_t unit) { return unit < u' '; });
        EXPECT_EQ(filter.HasForbiddenWord(line), line != c.Replaced);
    }
}

TEST(WordFilter, WithoutItsFileEachTextPasses)
{
    GameFolder folder;
    EXPECT_FALSE(WordFilter().HasForbiddenWord(u"ab"));
}
