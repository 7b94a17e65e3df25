/*
 * Plays floating texts step by step and compares the place, size and opacity of what is visible.
 * PlayFrame writes the time into the global CurrentFrame and updates the group, and Look then
 * collects the states in the group's own order. The tests cover independence from the frame rate,
 * the motion of three lanes, and a crowd of texts that must stay legible and come to an end.
 */
#include "UILogic/headtext/ImageTextGroup.h"

#include <gtest/gtest.h>

namespace
{
class ImageTextGroupTest : public testing::Test
{
protected:
    // CurrentFrame is shared by the whole program, so it is put back for whatever test runs next.
    ~ImageTextGroupTest() override { CurrentFrame = {}; }

    using Seen = std::vector<ImageText::State>;

    void Add(FloatTextLane lane) { Group.Add({u"-12", 0xFFFFFFFF, {40, 30}}, lane); }
    void PlayFrame(uint32_t steps, float stepPart = 1)
    {
        CurrentFrame.Steps = steps;
        CurrentFrame.StepPart = stepPart;
        Group.Update();
    }
    Seen Look() const
    {
        Seen all;
        Group.ForEach([&](const ImageText&, const ImageText::State& state) { all.push_back(state); });
        return all;
    }

    // What is seen at each tenth of a second while texts of all lanes come.
    std::vector<Seen> Play(uint32_t framesPerSecond)
    {
        constexpr uint32_t end = 6000;
        std::vector<Seen> all;
        Group = {};
        for (uint32_t time = 0, stepped = 0; time <= end; time += 1000 / framesPerSecond)
        {
            // Whole steps move the texts and the rest is passed on as a fraction. With a step of
            // 20 ms, the frame at 50 ms brings 2 steps and a part of 0.5, and the one at 100 ms
            // brings 5 - 2 = 3 steps and 0.
            const uint32_t steps = time / FrameInfo::StepTime, left = time % FrameInfo::StepTime;
            PlayFrame(steps - std::exchange(stepped, steps), float(left) / float(FrameInfo::StepTime));
            // Frames of 50, 20 and 5 ms all meet at each 100 ms, and likewise at each 300 ms
            // below. Another rate needs a frame time that divides both, or the samples no longer
            // match.
            if (time % 100 == 0)
            {
                all.push_back(Look());
            }
            // Texts are added after the look, so they first show in a later sample. The last pair
            // comes at 2700 ms, which leaves time to watch them end.
            if (time % 300 == 0 && time < end / 2)
            {
                Add(FloatTextLane(time / 300 % 3));
                Add(FloatTextLane::Rising);
            }
        }
        return all;
    }

    ImageTextGroup Group;
};
}

TEST_F(ImageTextGroupTest, MovesAlikeAtAnyFrameRate)
{
    const std::vector<Seen> expected = Play(50);
    for (uint32_t framesPerSecond : {20, 200})
    {
        const std::vector<Seen> seen = Play(framesPerSecond);
        ASSERT_EQ(seen.size(), expected.size());
        for (size_t i = 0; i < seen.size(); ++i)
        {
            ASSERT_EQ(seen[i].size(), expected[i].size()) << i;
            for (size_t text = 0; text < seen[i].size(); ++text)
            {
                const ImageText::State &one = seen[i][text], &other = expected[i][text];
                EXPECT_NEAR(one.Place.X, other.Place.X, 0.01f) << i;
                EXPECT_NEAR(one.Place.Y, other.Place.Y, 0.01f) << i;
                EXPECT_NEAR(one.Scale, other.Scale, 0.001f) << i;
                EXPECT_EQ(one.Alpha, other.Alpha) << i;
            }
        }
    }
}

TEST_F(ImageTextGroupTest, EachLaneHasItsMotion)
{
    struct Motion
    {
        FloatTextLane Lane;
        float (*Read)(const ImageText::State&);
        std::vector<float> Steps;
    };
    const auto scale = [](const ImageText::State& state) { return state.Scale; };
    // Texts slide towards smaller X and rise towards smaller Y; the sign is turned so that the
    // expected numbers grow.
    const auto left = [](const ImageText::State& state) { return -state.Place.X; };
    const auto height = [](const ImageText::State& state) { return -state.Place.Y; };
    // The numbers are the states after the first, second and following steps. A rising text swells
    // by 0.08 a step, returns to 1 at the sixth and then climbs 1.8 a step; a sliding one gains
    // 75, 58.33, 41.67 and 25, then rests.
    const Motion motions[] = {
        {FloatTextLane::Rising, scale, {1, 0.94f, 1.02f, 1.1f, 1.18f, 1, 1}},
        {FloatTextLane::Rising, height, {0, 0, 0, 0, 0, 0, 1.8f, 3.6f}},
        {FloatTextLane::Sliding, left, {91.67f, 166.67f, 225, 266.67f, 291.67f, 291.67f}},
        {FloatTextLane::Zooming, scale, {3.67f, 3, 2, 2}},
    };
    for (const Motion& motion : motions)
    {
        Group = {};
        Add(motion.Lane);
        for (float expected : motion.Steps)
        {
            PlayFrame(1);
            ASSERT_EQ(Look().size(), 1u);
            EXPECT_NEAR(motion.Read(Look()[0]), expected, 0.01f) << int(motion.Lane);
        }
    }
}

TEST_F(ImageTextGroupTest, ManyAtOnceCanBeReadAndEnd)
{
    for (int i = 0; i < 1000; ++i)
    {
        Add(FloatTextLane(i % 3));
    }
    size_t most = 0;
    int seconds = 0;
    // The limit of 60 makes a group that does not empty fail the test instead of hanging it.
    for (; !Group.IsEmpty() && seconds < 60; ++seconds)
    {
        for (int step = 0; step < 50; ++step)
        {
            PlayFrame(1);
            const Seen seen = Look();
            most = std::max(most, seen.size());
            // Those that rise in one lane come first and stand above each other.
            for (size_t i = 1; i < seen.size() && seen[i].Place.X == seen[i - 1].Place.X && seen[i].Place.Y < 0; ++i)
            {
                // Y grows downwards, so each later text in the stack stands at least 29 below the
                // one before it.
                EXPECT_GE(seen[i].Place.Y - seen[i - 1].Place.Y, 29) << seconds;
            }
        }
    }
    EXPECT_LT(seconds, 12);
    // More than 9 must be visible at some moment, or the crowd would take too long; fewer than
    // 100, or nobody could read them.
    EXPECT_GT(most, 9u);
    EXPECT_LT(most, 100u);
}
