/*
 * Lays out text with colour codes, links, segments and pictures, and checks where its lines break
 * and where its runs stand. LayOut writes the runs as one string with marks between them, so that
 * a whole layout can be compared at a glance, and leaves the details in Layout for further checks.
 * Widths are measured with the same font, so the cases do not depend on its numbers. The last
 * tests strip the marks from a text and turn colours into codes and back.
 */
#include "gui/text/ColorMarkup.h"
#include "gui/text/TextLayout.h"
#include "platform/Text.h"
#include "tests/gui/text/FontFolder.h"

#include <gtest/gtest.h>

using namespace UI;

namespace
{
// As wide as three blanks.
TextPicture FindSmile(std::u16string_view rest)
{
    // The first value is how many characters the picture replaces, here the 8 of ":smile a"; 0
    // means that no picture begins here.
    return {rest.starts_with(u":smile a") ? 8u : 0u, nullptr, GUIRect::FromEdges(0, 0, 12, 12)};
}

class TextLayoutTest : public testing::Test
{
protected:
    // With "/" between lines and "~" between runs of a line, where links lead after "->", "!" behind a picture, and "^"
    // with the number of the segment, unless it is the first.
    std::string LayOut(std::u16string_view text, const TextRules& rules, int32_t width)
    {
        LayOutText(text, rules, Font, width, Layout);
        std::string shown;
        uint32_t line = 0;
        for (const TextRun& run : Layout.Runs)
        {
            // An empty line has a run of its own, or its "/" would be missing: "a\n\nb\r\n" has
            // four runs and gives "a//b\r/".
            shown += run.Line != line ? "/" : shown.empty() ? "" : "~";
            line = run.Line;
            shown += WideToUtf8(Layout.GetWords(run));
            shown += run.Link >= 0 ? "->" + WideToUtf8(Layout.GetLinkData(run.Link)) : "";
            shown += run.Picture >= 0 ? "!" : "";
            shown += run.Segment > 0 ? "^" + std::to_string(run.Segment) : "";
        }
        return shown;
    }

    // Has to stand before Font, which is made from it, as members are initialised in this order.
    const FontFolder Folder;
    const GUIFont& Font = Folder.MakeFont(12);
    TextLayout Layout;
};
}

TEST_F(TextLayoutTest, BreaksLinesWhereOneReadsOn)
{
    // With LinksLead off, a link loses its marks and keeps its words, but its run leads nowhere.
    const TextRules plain, words{.Links = true, .LinksLead = false};
    const TextRules marks{.Links = true, .Segments = true, .FindPicture = FindSmile};
    // Blanks at the end of a line do not count towards its width, so "the wolves " fits where "the
    // wolves" does. Chinese may break between characters while "abc" stays whole, and a word wider
    // than the line is cut. A colour code splits the run but not the word: "wol~ves" moves down
    // together. An empty Widest gives width 0, which means no limit.
    const struct
    {
        std::u16string_view Text, Widest; // words that just fit
        const TextRules& Rules;
        std::string_view Lines;
    } cases[] = {
        {u"", u"a", plain, ""},
        {u"the wolves come", u"the wolves", plain, "the wolves /come"},
        {u"a    a a", u"a", plain, "a    /a /a"},
        {u"狼群abc在草地", u"狼群abc", plain, "狼群abc/在草地"},
        {u"狼群abc在草地", u"狼群ab", plain, "狼群/abc在/草地"},
        {u"an aaaaaaaaaa", u"aaaa", plain, "an /aaaa/aaaa/aa"},
        {u"a\n\nb\r\n", u"aaaa", plain, "a//b\r/"},
        {u"the wolves", u"", plain, "the wolves"},
        {u"a wol|cff00ff00ves|cffffffff come", u"wolves", plain, "a /wol~ves~ /come"},
        {u"{a|1} &b& :smile a", u"", plain, "{a|1} &b& :smile a"},
        {u"to {the gate|12}, now", u"to the", marks, "to ~the ->12/gate->12~, /now"},
        {u"to {the gate|12}, {now", u"to the", words, "to ~the /gate~, /{now"},
        {u"{the\n\ngate|12} now", u"", marks, "the->12/->12^1/gate->12^2~ now^2"},
        {u"to {[the gate]|c3f|cff}, now", u"to [the gate", marks, "to /[the gate]->c3f|cff~, /now"},
        {u"&Bob&: hi", u"Bob:", marks, "Bob^1~: ^2/hi^2"},
        {u"{a {b} {c|d {e|f} &g\n&", u"", marks, "{a {b} {c|d ~e->f~ ~g^1/^3"},
        {u"a:smile a:smile a", u"a   ", marks, "a~:smile a!/:smile a!"},
    };
    // A link over several lines keeps its target in each, and a brace without its end stays as
    // text. Both "&" and a line break begin a segment: in "&g\n&" they count 1, 2 and 3, so the
    // empty last line is in segment 3.
    for (const auto& [text, widest, rules, lines] : cases)
    {
        EXPECT_EQ(LayOut(text, rules, GetTextWidth(widest, Font)), lines);
    }
}

TEST_F(TextLayoutTest, IndentsAndShortens)
{
    const int32_t width = GetTextWidth(u"the wolves", Font);
    // Lines after the first start 20 further right and have that much less room, so "come" and
    // "home" no longer fit together.
    EXPECT_EQ(LayOut(u"the wolves come home", {.Indent = 20}, width), "the wolves /come /home");
    EXPECT_EQ(Layout.Runs[1].Left, 20);
    EXPECT_EQ(Layout.LineWidths[0], width);
    EXPECT_EQ(LayOut(u"the wolves come", {.MostLines = 2}, width), "the wolves /come");
    // Letters give way until the ellipsis fits, and it gets a run of its own. It also appears
    // where only a line break was left out, as in the next case.
    EXPECT_EQ(LayOut(u"the wolves come home", {.MostLines = 1}, width), "the wolv~…");
    EXPECT_EQ(LayOut(u"the\nwolves", {.MostLines = 1}, width), "the~…");
}

TEST_F(TextLayoutTest, ATallPictureMakesRoomInItsLine)
{
    const auto findTower = [](std::u16string_view rest) {
        // The picture is 5 by 25 and its scale {1, 2} makes it 50 high, more than a line of
        // letters. The second line grows to 50, so with a line height of 19 the bottoms are 19, 69
        // and 88.
        return TextPicture{rest.starts_with(u'T') ? 1u : 0u, nullptr, GUIRect::FromEdges(0, 0, 5, 25), {1, 2}};
    };
    LayOut(u"a\nbTb\nc", {.FindPicture = findTower}, 0);
    const int32_t line = Font.GetLineHeight();
    EXPECT_EQ(Layout.LineBottoms, (std::vector{line, line + 50, 2 * line + 50}));
    EXPECT_EQ(GetRunRect(Layout, Layout.Runs.back(), {}, 0).Top, line + 50);
    EXPECT_EQ(Layout.LineWidths[1], GetTextWidth(u"bb", Font) + 5);
}

TEST_F(TextLayoutTest, StandsAsTheFormatSays)
{
    LayOut(u"aaaa\na", {}, 0);
    const float wide = float(GetTextWidth(u"aaaa", Font)), narrow = float(GetTextWidth(u"a", Font));
    const float line = float(Font.GetLineHeight());
    // Each line is aligned across by its own width, but the two lines move up or down as one
    // block. The place ends at 120, so with a line height of 19 the block starts at 120 - 38 = 82
    // for TextBottom.
    const std::tuple<uint32_t, GUIPoint, GUIPoint> cases[] = {
        {0, {10, 20}, {10, 20}},
        {TextCentre | TextMiddle, {60 - wide / 2, 70 - line}, {60 - narrow / 2, 70 - line}},
        {TextRight | TextBottom, {110 - wide, 120 - 2 * line}, {110 - narrow, 120 - 2 * line}},
    };
    for (const auto& [format, first, second] : cases)
    {
        const GUIRect place = GUIRect::FromEdges(10, 20, 110, 120);
        EXPECT_EQ(GetRunRect(Layout, Layout.Runs[0], place, format).GetPosition(), first) << format;
        EXPECT_EQ(GetRunRect(Layout, Layout.Runs[1], place, format).GetPosition(), (second + GUIPoint{0, line}));
    }
}

TEST_F(TextLayoutTest, HostileTextsAreHarmless)
{
    const TextRules marks{.Links = true, .Segments = true, .FindPicture = FindSmile, .Indent = 50};
    for (std::u16string_view piece : {u"{", u"|c", u"|", u"&", u"a", u" ", u"\n", u"{a|", u"{|}", u":smile a"})
    {
        std::u16string text;
        while (text.size() < 10'000)
        {
            text += piece;
        }
        for (int32_t width : {-1, 0, 1, 100})
        {
            LayOut(text, marks, width);
            // A longer text is cut to 4096 characters. If all of them are line breaks, they make
            // 4097 lines, the most there can be.
            EXPECT_EQ(Layout.Text.size(), 4096u);
            EXPECT_LE(Layout.LineWidths.size(), 4097u);
        }
    }
    // Cutting this text at each length ends it once inside every kind of mark.
    const std::u16string_view text = u"{[a]|c3f|cffffffff} |cff00ff00b &c& :smile a";
    for (size_t length = 0; length < text.size(); ++length)
    {
        LayOut(text.substr(0, length), marks, 1);
        EXPECT_LE(GetPlainText(text.substr(0, length), marks).size(), length);
    }
}

TEST_F(TextLayoutTest, GivesTheWordsAlone)
{
    // Codes, link targets and ampersands go, but line breaks stay.
    EXPECT_EQ(GetPlainText(u"|cff00ff00Kill\n\n{wolves|Target0}|cffffffff, &Bob&", {.Links = true, .Segments = true}),
              u"Kill\n\nwolves, Bob");
}

TEST(ColorMarkupTest, ReadsAndWritesCodes)
{
    EXPECT_EQ(ColorToCode(ColorRecord::FromBytes(1, 2, 3, 4)), u"|c04010203");
    EXPECT_EQ(ColorizeText(u"x", 3), u"|cffff7f00x|cffffffff");
    // This number has no colour of its own, so the opening code is missing, but the closing white
    // is still written.
    EXPECT_EQ(ColorizeText(u"x", 7), u"x|cffffffff");
    // Only the first code counts, and a text without one gives 0. Digits that are missing or not
    // hexadecimal count as 0: "ffxy12 1" reads as ff001201.
    const std::pair<std::u16string_view, uint32_t> texts[] = {
        {u"abc|cff00fF00def|cffff0000", 0xFF00FF00}, {u"abc", 0}, {u"|cff1", 0xFF100000}, {u"|cffxy12 1", 0xFF001201}};
    for (const auto& [text, color] : texts)
    {
        EXPECT_EQ(ParseFirstColor(text).Packed(), color);
    }
}
