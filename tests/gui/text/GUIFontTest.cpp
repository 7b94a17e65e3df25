/*
 * Measures letters, draws them on a canvas and checks the pixels that come out. Most checks
 * compare whole pictures: the same letters must look alike however many others were drawn before
 * them, or where a colour code splits them. DrawText adds to the canvas, while DrawAlone clears it
 * first and returns the finished picture. The last tests read broken or absent font files and
 * count the error messages.
 */
#include "gui/text/GUIFont.h"
#include "gui/text/TextLayout.h"
#include "tests/GlWindow.h"
#include "tests/gui/draw/CanvasTest.h"
#include "tests/gui/text/FontFolder.h"

#include <fstream>

using UI::GUIFont;

namespace
{
class GUIFontTest : public CanvasTest
{
protected:
    const GUIFont& MakeFont()
    {
        // The file has to be in the folder before CreateFont asks for it.
        Folder.AddFont();
        return Pictures.CreateFont("Font.ttf", 12);
    }

    void DrawText(const GUIFont& font, std::u16string_view words, UI::GUIPoint place, const UI::TextLook& look = {})
    {
        font.DrawLine(Canvas, words, place, look, Everywhere);
    }

    // With no letters it gives the empty picture, which tests compare with to be sure that
    // something was drawn at all. It leaves its letters on the canvas.
    std::vector<D3DCOLOR> DrawAlone(const GUIFont& font, std::u16string_view letters)
    {
        Canvas.Clear();
        DrawText(font, letters, {});
        return ShowAndDraw().Pixels;
    }

    const GUIFont& Font = MakeFont();
};

// Consecutive characters from U+4E00 on, so no two are the same; 1500 of them end at U+53DB.
std::u16string MakeChinese(size_t count)
{
    std::u16string text;
    for (size_t i = 0; i < count; ++i)
    {
        text += char16_t(0x4E00 + i);
    }
    return text;
}
}

TEST_F(GUIFontTest, MeasuresInWholePixels)
{
    // The ampersand and line ends take no room, and a tab is as wide as four blanks: 4 * 4 = 16.
    constexpr std::pair<char16_t, int32_t> advances[] = {{u'A', 10}, {u'一', 16}, {u' ', 4},  {u'&', 0},
                                                         {u'\n', 0}, {u'\r', 0},  {u'\t', 16}};
    for (auto [unit, advance] : advances)
    {
        EXPECT_EQ(Font.GetAdvance(unit), advance) << int(unit);
    }
    EXPECT_EQ(Font.GetLineHeight(), 19);
}

TEST_F(GUIFontTest, DrawsLettersInTheirColourAndRim)
{
    // The black square in this size: a column that is nearly full, four full ones, and little in what follows.
    const GUIFont& font = Pictures.CreateFont("Font.ttf", 9);
    constexpr ColorRecord green{0, 1, 0, 1};
    // The ampersand has no width and draws nothing, so this square lies just as far from its left
    // as the other two.
    DrawText(font, u"&■", {10, 10}, {green});
    DrawText(font, u"■", {30, 10}, {green, 3});
    DrawText(font, u"■", {50, 10}, {green, 0, true});
    const Picture& shown = ShowAndDraw();
    // The column at left + 3 is one of the full ones, while left - 2 and row 22 lie outside the
    // square and its rim.
    for (int left : {10, 30, 50})
    {
        EXPECT_TRUE(Near(shown.At(left + 3, 15), Green)) << left;
        EXPECT_TRUE(Near(shown.At(left + 3, 17), Green)) << left;
        EXPECT_TRUE(Near(shown.At(left - 2, 16), SkyWithoutMap)) << left;
        EXPECT_TRUE(Near(shown.At(left + 3, 22), SkyWithoutMap)) << left;
    }
    // The plain square leaves its leftmost column to the sky; in the other two the rim or shadow
    // reaches it.
    EXPECT_TRUE(Near(shown.At(10, 16), SkyWithoutMap));
    EXPECT_TRUE(Near(shown.At(30, 16), 0xFF020304)); // nearly black
    EXPECT_TRUE(Near(shown.At(50, 16), 0xFF2A3F42)); // half of the sky is left
}

TEST_F(GUIFontTest, ATextThatIsTooLongEndsAlikeInOneColourAndInTwo)
{
    const std::u16string text = u"the wolves come";
    const auto draw = [&](const std::u16string& shown)
    {
        Canvas.Clear();
        const float width = float(UI::GetTextWidth(u"the wolves", Font));
        UI::DrawText(Canvas, shown, Font, Rect(0, 0, width, 20), UI::TextCutAtEdge, {}, Everywhere);
        return ShowAndDraw().Pixels;
    };
    const std::vector<D3DCOLOR> plain = draw(text);
    // The code sets opaque white, the colour the text has anyway, and only splits the line in two.
    // The cut at the edge has to fall in the same place for each of the 14 positions.
    for (size_t i = 1; i < text.size(); ++i)
    {
        EXPECT_EQ(draw(text.substr(0, i) + u"|cffffffff" + text.substr(i)), plain) << i;
    }
}

TEST_F(GUIFontTest, NothingLiesBelowLettersWithoutARim)
{
    Canvas.AddQuad(Pictures.GetWhite(), Rect(0, 0, 64, 48), Rect(0, 0, 1, 1), {}, Everywhere);
    DrawText(Font, u"A一龙", {});
    // The smallest packed colour is that of the darkest pixel, as a grey fringe would lower red,
    // which weighs most after alpha. The limit leaves a little room for rounding.
    EXPECT_GT(std::ranges::min(ShowAndDraw().Pixels), 0xFFF8F8F8); // white on white
}

TEST_F(GUIFontTest, ShowsAThousandDifferentLettersInOneFrame)
{
    // Samples from the start, the middle and the end, so that letters made early in the frame are
    // checked as well as the last.
    const std::u16string many = MakeChinese(1500), four = {many[0], many[500], many[999], many[1499]};
    const std::vector<D3DCOLOR> alone = DrawAlone(Font, four);
    EXPECT_NE(alone, DrawAlone(Font, {}));

    // Starts with an empty cache, so that all 1500 letters are made within one frame. Font
    // belonged to the old manager, so only the fresh one may be used from here on.
    UI::GUIRenderManager::Destroy();
    const GUIFont& fresh = UI::GUIRenderManager::BeginAnew().CreateFont("Font.ttf", 12);
    Canvas.Clear();
    // These lie below the visible picture and serve only to fill the cache.
    DrawText(fresh, many, {0, 100});
    DrawText(fresh, four, {});
    EXPECT_EQ(ShowAndDraw().Pixels, alone);
}

// Their pages hold nine letters of this size each.
TEST_F(GUIFontTest, BeginsAnewWhenLettersFillTooManyPages)
{
    const GUIFont& large = Pictures.CreateFont("Font.ttf", 100);
    const std::u16string many = MakeChinese(200);
    const std::vector<D3DCOLOR> before = DrawAlone(Font, u"龙A凤B");
    EXPECT_NE(before, DrawAlone(Font, {}));
    // The comparison with the empty picture cleared the canvas, so the letters are put back.
    DrawText(Font, u"龙A凤B", {});
    EXPECT_TRUE(Pictures.BeginFrame());
    UI::GUICanvas other;
    // 200 letters at nine a page need 23 pages, which is too many, so the next BeginFrame returns
    // false and the cache begins anew. They go to another canvas to keep the compared picture free
    // of them.
    large.DrawLine(other, many, {}, {}, Everywhere);
    EXPECT_FALSE(Pictures.BeginFrame());
    large.DrawLine(other, many.substr(100), {}, {}, Everywhere);
    EXPECT_EQ(ShowAndDraw().Pixels, before) << "what was drawn before is still there in this frame";
    // The 100 letters drawn since then need only 12 pages, which is still within the limit.
    EXPECT_TRUE(Pictures.BeginFrame());
    EXPECT_EQ(DrawAlone(Font, u"龙A凤B"), before);
}

TEST_F(GUIFontTest, DrawsNothingWithAFontThatCannotBeRead)
{
    std::ifstream file("Font.ttf", std::ios::binary);
    std::string start(200'000, '\0');
    file.read(start.data(), std::streamsize(start.size()));
    // Cuts the file at several depths, from empty to the first 200,000 bytes, so that reading
    // fails at different stages.
    for (size_t length : {size_t(0), size_t(3), size_t(100), size_t(5'000), start.size()})
    {
        // Each length needs its own name, since an error is told only once for a name.
        const std::string name = Format("cut%d.ttf", length);
        Folder.Write(name, start.substr(0, length));
        testing::internal::CaptureStderr();
        const GUIFont& font = Pictures.CreateFont(name, 12);
        DrawText(font, u"A一", {});
        EXPECT_EQ(font.GetAdvance(u'A'), 0);
        // Letters of a broken font have no width, but its lines keep some height.
        EXPECT_GE(font.GetLineHeight(), 1);
        const std::string log = testing::internal::GetCapturedStderr();
        EXPECT_EQ(std::ranges::count(log, '\n'), 1) << log;
    }
    EXPECT_TRUE(Near(ShowAndDraw().At(5, 8), SkyWithoutMap));
}

TEST(GlyphCacheTest, AFontThatCannotBeReadIsToldOnce)
{
    struct ReadWindow final : GlWindow
    {
        void ShowError(const std::u16string&, const std::u16string& text) override { Read += text + u'\n'; }
        std::u16string Read;
    } window;
    const FontFolder folder;
    // The missing font is asked for three times in two sizes and told once, so errors are
    // remembered by name, not by size.
    for (const auto& [name, size] : {std::pair("Font.ttf", 9), {"None.ttf", 9}, {"None.ttf", 12}, {"None.ttf", 9}})
    {
        UI::GUIRenderManager::Instance().CreateFont(name, size);
    }
    EXPECT_EQ(window.Read, u"create face error: None.ttf\n");
}
