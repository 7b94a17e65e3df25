/*
 * Adds quads to a canvas, draws a frame and compares single pixels, mostly those right beside an
 * edge, where an error of one texel or pixel shows. The tests cover placing, cutting, stretching,
 * turning, the order of overlapping quads, large numbers of them, allocations and the return of
 * the device. Quads stay in the canvas until Clear(), but each frame has to be told to show them.
 */
#include "engine/gfx/gfxRenderer.h"
#include "tests/CountAllocations.h"
#include "tests/gui/draw/CanvasTest.h"

#include <numbers>

namespace
{
// Squares of four texels: red and green above blue and white.
class GUICanvasTest : public CanvasTest
{
protected:
    GUICanvasTest()
    {
        PracticeImage picture(8, 8);
        for (uint32_t i = 0; i < 64; ++i)
        {
            constexpr glm::vec4 colours[] = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {1, 1, 1, 1}};
            // The row picks the pair and the column the colour within it: i = 36 is column 4 of
            // row 4, so 36 / 32 * 2 + 4 / 4 = 3, white.
            picture.At(i % 8, i / 8) = colours[i / 32 * 2 + i % 8 / 4];
        }
        Folder.Write("squares.dds", MakeDdsFile(picture, DdsFormat::A8R8G8B8));
    }

    // Initialised before the constructor's body has written squares.dds, so LoadTexture must not
    // need the file yet; it has to be read later, when the picture is used.
    UI::GUITexture& Squares = Pictures.LoadTexture("squares.dds");
};
}

TEST_F(GUICanvasTest, ShowsTexelsOnTheirPixels)
{
    Canvas.AddQuad(Squares, Rect(2, 3, 10, 11), Rect(0, 0, 8, 8), {}, Everywhere);
    const Picture& whole = ShowAndDraw({10, 20});
    EXPECT_TRUE(Near(whole.At(11, 23), SkyWithoutMap));
    EXPECT_TRUE(Near(whole.At(12, 22), SkyWithoutMap));
    EXPECT_TRUE(Near(whole.At(12, 23), Red));
    EXPECT_TRUE(Near(whole.At(14, 26), Red));
    EXPECT_TRUE(Near(whole.At(16, 26), Green));
    EXPECT_TRUE(Near(whole.At(15, 27), Blue));
    EXPECT_TRUE(Near(whole.At(19, 30), White));
    EXPECT_TRUE(Near(whole.At(20, 30), SkyWithoutMap));
    EXPECT_TRUE(Near(whole.At(19, 31), SkyWithoutMap));

    // The same canvas elsewhere, and nothing that nobody shows.
    EXPECT_TRUE(Near(ShowAndDraw({0.5f, 0.5f}).At(6, 3), Green)) << "sharp between two pixels, too";
    EXPECT_TRUE(Near(Draw().At(2, 3), SkyWithoutMap));

    // Cut, and half transparent: what is left stands where it stood.
    Canvas.Clear();
    // The cut leaves columns 3 to 5 of rows 0 and 1, and column 3 still shows the fourth texel,
    // red, and column 4 the fifth, green. Both are half mixed with the sky: the expected values
    // differ by about 128 in red (0xA8 and 0x29) and in green (0x3D and 0xBD) and share the blue.
    Canvas.AddQuad(Squares, Rect(0, 0, 8, 8), Rect(0, 0, 8, 8), {1, 1, 1, 0.5f}, Rect(3, 0, 6, 2));
    const Picture& cut = ShowAndDraw();
    EXPECT_TRUE(Near(cut.At(2, 1), SkyWithoutMap));
    EXPECT_TRUE(Near(cut.At(3, 1), 0xFFA83D40));
    EXPECT_TRUE(Near(cut.At(4, 1), 0xFF29BD40));
    EXPECT_TRUE(Near(cut.At(6, 1), SkyWithoutMap));
    EXPECT_TRUE(Near(cut.At(4, 2), SkyWithoutMap));
}

TEST_F(GUICanvasTest, KeepsNeighboursOutOfWhatIsStretched)
{
    Canvas.AddQuad(Squares, Rect(0, 0, 40, 4), Rect(3, 0, 4, 4), {}, Everywhere); // the last red column
    Canvas.AddQuad(Squares, Rect(0, 10, 16, 26), Rect(0, 0, 4, 4), {}, Rect(8, 10, 16, 26));
    // Only texels 4 to 8 by 0 to 8 exist, and these are stretched over the whole place. Pixel (35,
    // 15) lies 5.5 / 16 down, in texel row 2, so it is green; at one texel per pixel it would be
    // row 5, below the green.
    Canvas.AddQuad(Squares, Rect(20, 10, 36, 26), Rect(4, 0, 20, 16), {}, Everywhere); // more than there is
    const Picture& shown = ShowAndDraw();
    EXPECT_TRUE(Near(shown.At(0, 0), Red));
    EXPECT_TRUE(Near(shown.At(39, 3), Red));
    EXPECT_TRUE(Near(shown.At(7, 12), SkyWithoutMap));
    EXPECT_TRUE(Near(shown.At(15, 25), Red));
    EXPECT_TRUE(Near(shown.At(35, 15), Green));
    EXPECT_TRUE(Near(shown.At(20, 20), White));
}

TEST_F(GUICanvasTest, TurnsClockwise)
{
    Canvas.SetRotation(std::numbers::pi_v<float> / 2, {14, 14});
    // Turned by a quarter about its own centre: blue, at the bottom left, comes to the top left,
    // and red to the top right. The clip of one pixel would leave nothing, so a turned quad has to
    // ignore it.
    Canvas.AddQuad(Squares, Rect(10, 10, 18, 18), Rect(0, 0, 8, 8), {}, Rect(0, 0, 1, 1));
    // The rotation holds for all quads added after it, until it is set again.
    Canvas.SetRotation(0, {});
    Canvas.AddQuad(Squares, Rect(30, 10, 38, 18), Rect(0, 0, 8, 8), {}, Everywhere);
    const Picture& shown = ShowAndDraw();
    EXPECT_TRUE(Near(shown.At(11, 11), Blue));
    EXPECT_TRUE(Near(shown.At(16, 11), Red));
    EXPECT_TRUE(Near(shown.At(11, 16), White));
    EXPECT_TRUE(Near(shown.At(16, 16), Green));
    EXPECT_TRUE(Near(shown.At(31, 11), Red));
}

TEST_F(GUICanvasTest, PicturesLieAboveThoseBeforeThem)
{
    const auto addRed = [this](const UI::GUIRect& place)
    { Canvas.AddQuad(Squares, place, Rect(0, 0, 4, 4), {}, Everywhere); };
    const auto addWhite = [this](const UI::GUIRect& place)
    { Canvas.AddQuad(Pictures.GetWhite(), place, Rect(0, 0, 1, 1), {}, Everywhere); };
    addRed(Rect(0, 0, 8, 8));
    addWhite(Rect(2, 2, 6, 6));
    addRed(Rect(10, 0, 18, 8)); // which may be drawn with the first one
    addWhite(Rect(12, 2, 16, 6));
    addRed(Rect(5, 5, 11, 11));
    Canvas.SetRotation(std::numbers::pi_v<float> / 4, {34, 10});
    // Half its diagonal is 4 * 1.41 = 5.7, so once turned it reaches up to about y = 4.3, not 6.
    // The red quad after it overlaps only that corner; judged by the unturned rectangle it could
    // be joined to earlier red ones and vanish below.
    addWhite(Rect(30, 6, 38, 14));
    Canvas.SetRotation(0, {});
    addRed(Rect(33, 4, 35, 6)); // above its turned corner
    const Picture& shown = ShowAndDraw();
    EXPECT_TRUE(Near(shown.At(4, 4), White));
    EXPECT_TRUE(Near(shown.At(14, 4), White));
    EXPECT_TRUE(Near(shown.At(5, 5), Red));
    EXPECT_TRUE(Near(shown.At(10, 7), Red));
    EXPECT_TRUE(Near(shown.At(34, 5), Red));
    EXPECT_TRUE(Near(shown.At(34, 7), White));
}

// One draw can name 16,384 quads, so the last of these need a third one.
TEST_F(GUICanvasTest, HoldsAnyNumberOfQuads)
{
    for (uint32_t i = 0; i <= 40'000; ++i)
    {
        // Quads 0 to 19,999 fill column 0, the next 20,000 column 1, and number 40,000 alone
        // column 2, so a lost last quad shows.
        Canvas.AddQuad(Squares, Rect(0, 0, 1, 1).MovedBy({float(i / 20'000), 0}), Rect(0, 0, 1, 1), {}, Everywhere);
    }
    const Picture& shown = ShowAndDraw();
    EXPECT_TRUE(Near(shown.At(0, 0), Red));
    EXPECT_TRUE(Near(shown.At(1, 0), Red));
    EXPECT_TRUE(Near(shown.At(2, 0), Red));
    EXPECT_TRUE(Near(shown.At(3, 0), SkyWithoutMap));
}

TEST_F(GUICanvasTest, CostsNothingWhileItStaysAsItIs)
{
    Canvas.AddQuad(Squares, Rect(0, 0, 8, 8), Rect(0, 0, 8, 8), {}, Everywhere);
    Canvas.AddQuad(Pictures.GetWhite(), Rect(8, 0, 16, 8), Rect(0, 0, 1, 1), {0, 1, 0}, Everywhere);
    ShowAndDraw();
    // The first ShowAndDraw() has already made whatever buffers are needed; showing the unchanged
    // canvas again must do without the heap.
    EXPECT_EQ(CountAllocations([this] { Show(); }), 0u);
    EXPECT_TRUE(Near(Draw().At(12, 4), Green));
}

TEST_F(GUICanvasTest, ComesBackWithTheDevice)
{
    auto fill = [this] { Canvas.AddQuad(Squares, Rect(0, 0, 8, 8), Rect(0, 0, 8, 8), {}, Everywhere); };
    fill();
    ShowAndDraw();
    ASSERT_TRUE(QZ3D::RecoverDevice());
    Canvas.Clear();
    fill();
    EXPECT_TRUE(Near(ShowAndDraw().At(1, 1), Red));
}
