/*
 * Builds cursor files in memory and checks the shapes read from them. Files in today's form come
 * from the practice writers, while MakeFile lays out older bitmaps by hand, with palettes and a
 * mask instead of alpha. The last test damages both still and animated files and expects either a
 * refusal or a shape that is complete in itself.
 */
#include "Lib_Base/Inc/ByteWriter.h"
#include "practice/formats/CursorFile.h"
#include "Show/asset/CursorFile.h"
#include "tests/Damage.h"

#include <gtest/gtest.h>

namespace
{
using Pixels = std::vector<uint32_t>;
constexpr uint32_t Black = 0xFF000000, Red = 0xFFFF0000, Hidden = 0;

// A picture of one row that has no alpha, but a mask.
struct OldPicture
{
    int32_t Width;
    uint16_t Bits;
    Pixels Colours;
    std::vector<uint8_t> Row;
};

std::vector<std::byte> MakeFile(const std::vector<OldPicture>& pictures)
{
    ByteWriter list, bitmaps;
    list.Write(uint32_t(0x20000));
    list.Write(uint16_t(pictures.size()));
    for (const OldPicture& picture : pictures)
    {
        list.WriteZeros(12);
        // Bitmaps follow the 6 bytes of the header and 16 bytes for each entry. With two pictures
        // the first begins at 38, and the size so far gives the place of the next, so this must
        // come before the bitmap is written.
        list.Write(uint32_t(6 + 16 * pictures.size() + bitmaps.GetSize()));
        bitmaps.Write(uint32_t(40));
        bitmaps.Write(picture.Width);
        // Cursor bitmaps state twice their height, as the mask is stacked on the colours: one row
        // of each makes 2.
        bitmaps.Write(int32_t(2));
        bitmaps.Write(uint16_t(1));
        bitmaps.Write(picture.Bits);
        bitmaps.WriteZeros(16);
        bitmaps.Write(uint32_t(picture.Colours.size()));
        bitmaps.WriteZeros(4);
        bitmaps.WriteBytes(std::as_bytes(std::span(picture.Colours)));
        bitmaps.WriteBytes(std::as_bytes(std::span(picture.Row)));
        bitmaps.Write(uint8_t(0b0110'0000)); // the first pixel is seen
        // Together with the byte before, this makes 8 bytes, enough for the mask row of the widest
        // picture here: 48 bits are 6 bytes, padded to 8.
        bitmaps.WriteZeros(7);
    }
    list.WriteBytes(bitmaps.GetData());
    return list.Take();
}

std::string MakeAnimation()
{
    PracticeImage picture(3, 2, {1, 0, 0, 1});
    picture.At(2, 0) = {0, 0, 1, 128 / 255.0f};
    // The second hot spot lies outside its picture of 3 by 2, so the reader has to move it from x
    // = 7 to x = 2.
    const std::string files[] = {MakeCursorFile(picture, {1, 1}), MakeCursorFile(PracticeImage(3, 2), {7, 0})};
    return MakeAnimatedCursorFile(files, 250);
}
}

TEST(CursorFileTest, HoldsWhatWasWritten)
{
    const std::optional<CursorShape> shape = ReadCursorFile(AsBytes(MakeAnimation()));
    ASSERT_TRUE(shape);
    ASSERT_EQ(shape->Pictures.size(), 2u);
    EXPECT_EQ(shape->Pictures[0].Pixels, Pixels({Red, Red, 0x800000FF, Red, Red, Red}));
    EXPECT_TRUE(shape->Pictures[0].HotX == 1 && shape->Pictures[0].HotY == 1);
    EXPECT_EQ(shape->Pictures[1].HotX, 2) << "no pixel outside can point";
    ASSERT_EQ(shape->Steps.size(), 2u);
    EXPECT_TRUE(shape->Steps[1].Picture == 1 && shape->Steps[1].Milliseconds == 250);
}

TEST(CursorFileTest, KnowsOldPictures)
{
    // The same three pixels in five depths: red, black and a colour that is not black. Rows are
    // padded to 4 bytes, so three pixels of 24 bits take 12.
    const OldPicture cases[] = {{3, 1, {0, 0xFF0000}, {0b1010'0000, 0, 0, 0}},
                                {3, 4, {0, 0xFF0000}, {0x10, 0x10, 0, 0}},
                                {3, 8, {0, 0xFF0000}, {1, 0, 1, 0}},
                                {3, 24, {}, {0, 0, 0xFF, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0, 0, 0}},
                                {3, 32, {}, {0, 0, 0xFF, 0, 0, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0}}};
    for (const OldPicture& picture : cases)
    {
        const std::optional<CursorShape> shape = ReadCursorFile(MakeFile({picture}));
        ASSERT_TRUE(shape) << picture.Bits;
        // The mask covers the second and third pixel. Black under the mask is transparent; another
        // colour there would invert the screen, which a picture with alpha cannot do, so it
        // becomes black.
        EXPECT_EQ(shape->Pictures[0].Pixels, Pixels({Red, Hidden, Black})) << picture.Bits;
    }
}

TEST(CursorFileTest, TakesTheBestOfSeveralSizes)
{
    const OldPicture large{48, 8, {0}, std::vector<uint8_t>(48)}, plain{32, 1, {0, 0}, std::vector<uint8_t>(4)},
        fine{32, 4, {0xFF0000}, std::vector<uint8_t>(16)}, small{16, 24, {}, std::vector<uint8_t>(48)};
    const std::optional<CursorShape> shape = ReadCursorFile(MakeFile({large, plain, fine, small}));
    ASSERT_TRUE(shape);
    // Width 32 rules out the large and the small picture, and red rules out the plain one, whose
    // palette is black. Size thus counts before depth.
    EXPECT_EQ(shape->Pictures[0].Width, 32);
    EXPECT_EQ(shape->Pictures[0].Pixels[0], Red);
}

TEST(CursorFileTest, RefusesWhatIsDamaged)
{
    // What the window relies on when it shows a shape.
    auto isWhole = [](const CursorShape& shape)
    {
        auto hasPicture = [&](const CursorShape::Step& step) { return step.Picture < shape.Pictures.size(); };
        auto isFull = [](const CursorShape::Picture& picture)
        {
            return picture.Pixels.size() == size_t(picture.Width * picture.Height) && picture.HotX < picture.Width &&
                   picture.HotY < picture.Height;
        };
        return !shape.Steps.empty() && std::ranges::all_of(shape.Steps, hasPicture) &&
               std::ranges::all_of(shape.Pictures, isFull);
    };
    auto check = [&](std::span<const std::byte> file)
    {
        const std::optional<CursorShape> shape = ReadCursorFile(file);
        EXPECT_TRUE(!shape || isWhole(*shape));
    };
    const std::string still = MakeCursorFile(PracticeImage(3, 2), {0, 0}), moving = MakeAnimation();
    for (size_t size = 0; size < moving.size(); ++size)
    {
        check(CutShort(moving, size));
        // A still file is refused at whatever length it is cut. The animation is longer than the
        // still file, hence the test of the size.
        EXPECT_FALSE(size < still.size() && ReadCursorFile(CutShort(still, size))) << size;
    }
    ForEachWrongNumber(moving, check);
    ForEachWrongNumber(still, check);
}
