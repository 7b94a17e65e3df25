/*
 * Tests the factory that hands out text outputs, and the two kinds of output it has: text in a
 * font, and text whose characters are cut from an image. Calls to draw are collected until
 * DrawTexts ends the update, sends the glyphs and draws the canvas. A text is therefore seen in
 * one picture only and has to be asked for again for the next.
 */
#include "gui/world/TextOutFactory.h"
#include "tests/gui/draw/CanvasTest.h"

namespace
{
class TextOutTest : public CanvasTest
{
protected:
    TextOutTest()
    {
        Folder.AddFont();
        // "1" is red and 4 wide, "2" green and 6 wide.
        PracticeImage digits(10, 8);
        for (uint32_t i = 0; i < 80; ++i)
        {
            digits.At(i % 10, i / 10) = i % 10 < 4 ? glm::vec4(1, 0, 0, 1) : glm::vec4(0, 1, 0, 1);
        }
        // The tests ask for plain Digits.xml, and the folders in front are added by the lookup, so
        // the files must lie here.
        Folder.Write("Localization/zh_cn/ImageText/Digits.dds", MakeDdsFile(digits, DdsFormat::A8R8G8B8));
        Folder.Write("Localization/zh_cn/ImageText/Digits.xml",
                     "<Map><Image Value='Digits.dds'/><CharImageMap Value='1' Left='0' Top='0' Right='4' Bottom='8'/>"
                     "<CharImageMap Value='2' Left='4' Top='0' Right='10' Bottom='8'/></Map>");
    }
    ~TextOutTest() override { TextOutFactory::Destroy(); }

    static const UI::GUIFont* MakeFont(float size)
    {
        return &UI::GUIRenderManager::Instance().CreateFont("Font.ttf", size);
    }
    const Picture& DrawTexts()
    {
        Outputs.EndUpdate();
        UI::GlyphCache::Instance().Send();
        return Draw();
    }

    TextOutFactory& Outputs = TextOutFactory::BeginAnew();
};
}

TEST_F(TextOutTest, ThoseWhoWantTheSameShareAnOutput)
{
    const TextOutDesc desc{MakeFont(10.5f)}, clipped{desc.Font, Rect(0, 0, 9, 9)};
    // Outputs are matched by what the description says: an empty clip, 0 and false written out
    // mean the same as leaving them away.
    EXPECT_EQ(&Outputs.GetTextOut(desc), &Outputs.GetTextOut({desc.Font, {}, 0, false}));
    EXPECT_EQ(&Outputs.GetTextOut(clipped), &Outputs.GetTextOut(clipped));
    EXPECT_NE(&Outputs.GetTextOut(desc), &Outputs.GetTextOut(clipped));
    EXPECT_NE(&Outputs.GetTextOut(desc), &Outputs.GetTextOut({MakeFont(11)}));
    EXPECT_EQ(&Outputs.GetImageTextOut({"Digits.xml"}), &Outputs.GetImageTextOut({"Digits.xml"}));
    EXPECT_NE(&Outputs.GetImageTextOut({"Digits.xml"}), &Outputs.GetImageTextOut({"Digits.xml", false, 0, false}));
}

TEST_F(TextOutTest, ShowsTextsForOneFrame)
{
    ITextOut& output = Outputs.GetTextOut({MakeFont(9)});
    output.SetColor({0, 1, 0, 1});
    EXPECT_EQ(output.MeasureText(u"■■"), (UI::GUIPoint{14, 15}));
    output.DrawText(u"■", Rect(10, 10, 40, 40), 0, true);
    const Picture& shown = DrawTexts();
    EXPECT_TRUE(Near(shown.At(13, 15), Green));
    EXPECT_TRUE(Near(shown.At(10, 16), 0xFF2A3F42)); // half of the sky is left
    EXPECT_TRUE(Near(DrawTexts().At(13, 15), SkyWithoutMap));
    output.SetOutlineColor({0, 0, 1, 1});
    output.DrawText(u"■", Rect(10, 10, 40, 40), 0, true);
    EXPECT_TRUE(Near(DrawTexts().At(10, 16), 0xFF0203FC)); // nearly blue

    // The upper corners are red, and what lies outside the clip is cut.
    output.SetColors({ColorRecord{1, 0, 0, 1}, {1, 0, 0, 1}, {0, 0, 1, 1}, {0, 0, 1, 1}});
    // The clip ends before column 14, so 13 is the last column that can show the text.
    output.SetClipRect(Rect(0, 0, 14, 48));
    output.DrawText(u"■", Rect(10, 10, 40, 40), 0, false);
    const Picture& shaded = DrawTexts();
    EXPECT_GT(shaded.At(13, 14) & 0xFF0000, shaded.At(13, 17) & 0xFF0000);
    EXPECT_LT(shaded.At(13, 14) & 0xFF, shaded.At(13, 17) & 0xFF);
    EXPECT_TRUE(Near(shaded.At(14, 15), SkyWithoutMap));

    ITextOut& hidden = Outputs.GetTextOut({.Font = MakeFont(10), .Enabled = false});
    hidden.DrawText(u"■", Rect(10, 10, 40, 40), 0, false);
    EXPECT_TRUE(Near(DrawTexts().At(13, 15), SkyWithoutMap));
}

TEST_F(TextOutTest, ShowsCharactersThatArePictures)
{
    IImageTextOut& output = Outputs.GetImageTextOut({"Digits.xml"});
    EXPECT_EQ(output.MeasureText(u"1x2"), (UI::GUIPoint{10, 8}));
    // Each character is scaled and cut to a whole number before they are added up: 4 * 1.3 gives 5
    // and 6 * 1.3 gives 7, which makes 12 and not 13. The height of 8 becomes 10.
    EXPECT_EQ(output.MeasureText(u"12", 1.3f), (UI::GUIPoint{12, 10}));
    EXPECT_EQ(output.MeasureText(u"xy"), UI::GUIPoint());

    // The start is cut from 10.7 to 10, and x, which has no picture, takes no room: green covers
    // 10 to 15 and red 16 to 19.
    output.DrawText(u"2x1", {10.7f, 5}, {});
    // Twice the size makes it 8 wide and 16 high, so (17, 35) is its last pixel.
    output.DrawText(u"1", {10, 20}, {}, 2);
    // The pivot is the point of the image that lands on the position, so its corner comes to (38,
    // 16).
    output.DrawImage(Rect(0, 0, 4, 8), {.Position = {40, 20}, .Pivot = {2, 4}}, {});
    const Picture& shown = DrawTexts();
    EXPECT_TRUE(Near(shown.At(10, 6), Green));
    EXPECT_TRUE(Near(shown.At(14, 6), Green));
    EXPECT_TRUE(Near(shown.At(17, 6), Red));
    EXPECT_TRUE(Near(shown.At(20, 6), SkyWithoutMap));
    EXPECT_TRUE(Near(shown.At(17, 35), Red));
    EXPECT_TRUE(Near(shown.At(18, 35), SkyWithoutMap));
    EXPECT_TRUE(Near(shown.At(38, 16), Red));
    EXPECT_TRUE(Near(shown.At(37, 16), SkyWithoutMap));

    // A map that does not exist still gives an output, which draws nothing.
    Outputs.GetImageTextOut({"None.xml"}).DrawText(u"1", {}, {});
    EXPECT_TRUE(Near(DrawTexts().At(1, 1), SkyWithoutMap));
}
