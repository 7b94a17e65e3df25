/*
 * Draws one picture cut to the shape of another and checks single pixels of the result. The test
 * writes both as DDS files, gives the output its place, the part of each picture, scale and
 * colour, and draws again after changes, with an update of AlphaBlendOutputRegistry ahead of each
 * drawing.
 */
#include "Show/view/QZ3DAlphaBlendOutput.h"
#include "tests/Show/WorldTest.h"

using AlphaBlendOutputTest = WorldTest;

TEST_F(AlphaBlendOutputTest, ShowsAPartOfAPictureInTheShapeOfAnother)
{
    StartView(0, 0);
    // Squares of four texels: red and green above blue and white; the shape has the left half.
    PracticeImage picture(8, 8), shape(8, 8);
    for (uint32_t y = 0; y < 8; ++y)
    {
        for (uint32_t x = 0; x < 8; ++x)
        {
            constexpr glm::vec4 colours[] = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {1, 1, 1, 1}};
            // x = 5, y = 2 gives 0 * 2 + 1, green. A square fills one 4 x 4 block of DXT5, so no
            // block has to mix colours.
            picture.At(x, y) = colours[y / 4 * 2 + x / 4];
            shape.At(x, y) = {1, 1, 1, x < 4};
        }
    }
    Folder.Write("picture.dds", MakeDdsFile(picture, DdsFormat::Dxt5));
    Folder.Write("shape.dds", MakeDdsFile(shape, DdsFormat::Dxt5));

    QZ3DAlphaBlendOutput output(*View().GetPipeline()->GetFlushQueue("ui_system_first"), u"picture.dds", u"shape.dds");
    output.SetPosition({10, 20});
    output.SetRect({{0, 0}, {8, 8}}, 1.0f);
    output.SetSecondRect({{0, 0}, {8, 8}});
    auto draw = [&]
    {
        AlphaBlendOutputRegistry::Instance().Update();
        return Draw();
    };
    const Picture whole = draw();
    EXPECT_TRUE(Near(whole.At(9, 20), SkyWithoutMap));
    EXPECT_TRUE(Near(whole.At(10, 19), SkyWithoutMap));
    EXPECT_TRUE(Near(whole.At(10, 20), 0xFFFF0000));
    EXPECT_TRUE(Near(whole.At(12, 22), 0xFFFF0000));
    EXPECT_TRUE(Near(whole.At(10, 24), 0xFF0000FF));
    // Green in the picture, but the shape is empty from x = 4 on.
    EXPECT_TRUE(Near(whole.At(14, 20), SkyWithoutMap));

    // The shape moves on to its full half, and the scale spreads the middle of the picture.
    output.SetRect({{0, 0}, {16, 16}}, 4.0f); // 6 to 10
    output.SetSecondRect({{0, 0}, {2, 2}});
    output.SetColor(0xFF808080);
    const Picture middle = draw();
    // Texel 6, 6 is white and takes on the colour that was set.
    EXPECT_TRUE(Near(middle.At(10, 20), 0xFF808080));
    // Pixel 15 lies at texel 6 + 15 / 4, past the picture's 8, and still has the white of its
    // edge.
    EXPECT_TRUE(Near(middle.At(25, 35), 0xFF808080));
    EXPECT_TRUE(Near(middle.At(26, 36), SkyWithoutMap));

    output.SetVisible(false);
    EXPECT_TRUE(Near(draw().At(10, 20), SkyWithoutMap));
    // Shown again first, so that the sky below is due to the missing picture and not to the
    // hiding.
    output.SetVisible(true);
    output.SetTexture(u"missing.dds");
    EXPECT_TRUE(Near(draw().At(10, 20), SkyWithoutMap)) << "the shape alone";
}
