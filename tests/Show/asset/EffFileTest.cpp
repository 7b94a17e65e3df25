/*
 * Writes effect animations with the practice writer and checks what the reader makes of them:
 * models, frames and the events gathered from the frames. One test rewrites offsets inside a
 * finished file, and another damages the file to see that the reader refuses it or stays within
 * the original counts.
 */
#include "practice/formats/EffFile.h"
#include "Show/asset/EffFile.h"
#include "tests/Damage.h"

#include <gtest/gtest.h>

namespace
{
PracticeAnimation MakeAnimation()
{
    PracticeAnimation animation;
    animation.Models = {{"Ring.msh", {-1, -2, -3}, {1, 2, 3}, std::vector<PracticeAnimation::Frame>(3)},
                        {"Glow.msh", {-4, 0, 0}, {4, 0, 0}, std::vector<PracticeAnimation::Frame>(3)}};
    // The later event belongs to the first model, so the reader cannot get the expected order by
    // going through the models one after another.
    animation.Models[0].Frames[2].Sound = 7;
    animation.Models[1].Frames[1] = {.Colour = 0x11223344,
                                     .Animation = 5,
                                     .Visible = false,
                                     .DepthWrite = true,
                                     .DepthTest = false,
                                     .BlendMode = PracticeAnimation::Blend::Transparent,
                                     .Shake = 1};
    return animation;
}

TEST(EffFileTest, HoldsWhatWasWritten)
{
    std::optional<EffFile> file = ReadEffFile(AsBytes(MakeEffFile(MakeAnimation())));
    ASSERT_TRUE(file);
    // Three frames at 33 each.
    EXPECT_EQ(file->GetLength(), 99u);
    ASSERT_EQ(file->Models.size(), 2u);
    EXPECT_EQ(file->Models[0].Mesh, "Ring.msh");
    EXPECT_EQ(file->Models[1].Mesh, "Glow.msh");
    EXPECT_EQ(file->Models[0].Box, (QZ3D::qzBoundingBox{{-1, -2, -3}, {1, 2, 3}}));

    EXPECT_TRUE(file->Models[0].Frames[1].Visible && file->Models[0].Frames[1].DepthTest);
    const EffFile::Frame& frame = file->Models[1].Frames[1];
    EXPECT_EQ(frame.Colour, 0x11223344u);
    EXPECT_EQ(frame.Action, 5u);
    EXPECT_TRUE(!frame.Visible && frame.DepthWrite && !frame.DepthTest);
    EXPECT_EQ(frame.BlendMode, ModelBlend::Transparent);

    ASSERT_EQ(file->Events.size(), 2u); // in the order in which they happen
    EXPECT_TRUE(file->Events[0].Frame == 1 && file->Events[0].Sound == 0 && file->Events[0].Shakes);
    EXPECT_TRUE(file->Events[1].Frame == 2 && file->Events[1].Sound == 7 && !file->Events[1].Shakes);
}

TEST(EffFileTest, ModelsMayShareANameAndTheirFrames)
{
    PracticeAnimation animation;
    animation.Models.resize(32, {"Spark.msh", {}, {}, std::vector<PracticeAnimation::Frame>(2000)});
    std::string bytes = MakeEffFile(animation);
    auto setNumber = [&](size_t place, size_t number)
    {
        const auto word = uint32_t(number);
        std::memcpy(&bytes[place], &word, sizeof(word));
    };
    uint32_t models, frames;
    std::memcpy(&models, &bytes[12], sizeof(models));
    std::memcpy(&frames, &bytes[models + 4], sizeof(frames));
    // Drops the frames of the other 31 models and the names behind them. What stays ends with one
    // block of 2000 frames of 72 bytes, or 144000 bytes.
    bytes.resize(frames + 72 * 2000);
    for (size_t model = 0; model < 32; ++model)
    {
        // A model entry takes 32 bytes and begins with the offset of its name, followed by the
        // offset of its frames. Now they are the same for all 32 models.
        setNumber(models + 32 * model, 0);
        setNumber(models + 32 * model + 4, frames);
    }
    // The names begin where the frames end, so the size has to be stored before the new name is
    // appended.
    setNumber(4, bytes.size());
    bytes += "Ring.msh";
    bytes += '\0';
    const std::optional<EffFile> file = ReadEffFile(AsBytes(bytes));
    ASSERT_TRUE(file);
    EXPECT_EQ(file->Models.back().Mesh, "Ring.msh");
}

TEST(EffFileTest, RefusesWhatIsDamaged)
{
    const std::string bytes = MakeEffFile(MakeAnimation());
    for (size_t size = 0; size < bytes.size(); ++size)
    {
        EXPECT_FALSE(ReadEffFile(CutShort(bytes, size))) << size;
    }
    ForEachWrongNumber(bytes,
                       [](std::span<const std::byte> damaged)
                       {
                           std::optional<EffFile> file = ReadEffFile(damaged);
                           // The size is unsigned, so 0 - 1 wraps to a huge number: the comparison
                           // accepts 1 or 2 models and refuses none as well as more.
                           EXPECT_TRUE(!file || (file->FrameCount - 1 < 3 && file->Models.size() - 1 < 2));
                       });
    // An animation without models is no valid file either.
    EXPECT_FALSE(ReadEffFile(AsBytes(MakeEffFile({}))));
}
}
