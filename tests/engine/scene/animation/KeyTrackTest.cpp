/*
 * Checks the value that a track of times and values gives at a moment: between keys, past the end,
 * and with keys that are missing, doubled or out of order.
 */
#include "engine/scene/animation/qzKeyTrack.h"

#include <glm/vec3.hpp>
#include <gtest/gtest.h>

using namespace QZ3D;

TEST(KeyTrack, GivesTheValueAtATime)
{
    struct Case
    {
        qzKeyTrack<float> Track;
        uint32_t Time;
        std::optional<float> Value;
    };
    const std::vector<uint32_t> times{0, 1000, 2000};
    const std::vector<float> values{0, 10, 20};
    // Time wraps at the last key, so 2500 reads as 500 and 2000 as 0. Halfway, Nearest takes the
    // earlier key. Before the first key, or if all keys share a time, the first value holds.
    // Missing values are filled by the last one given; without times or values there is no result.
    const Case cases[] = {
        {{times, values, qzKeyMode::Linear}, 500, 5.0f},
        {{times, values, qzKeyMode::Linear}, 1500, 15.0f},
        {{times, values, qzKeyMode::Linear}, 2500, 5.0f}, // starts anew
        {{times, values, qzKeyMode::Linear}, 2000, 0.0f},
        {{times, values, qzKeyMode::Step}, 1999, 10.0f},
        {{times, values, qzKeyMode::Nearest}, 1500, 10.0f},
        {{times, values, qzKeyMode::Nearest}, 1501, 20.0f},
        {{{700}, {4}}, 5, 4.0f},
        {{{0, 0}, {4, 5}}, 5, 4.0f},
        {{{500, 1000}, {4, 5}}, 5, 4.0f},
        {{{}, {4}}, 5, {}},
        {{{700}, {}}, 5, {}},
        {{times, {}}, 5, {}},
        {{times, {4}}, 1500, 4.0f},
        {{times, {4, 8}}, 1500, 8.0f},
        {{{1000, 3000, 2000}, {1, 2, 3}}, 1500, 1.25f}, // no order
    };
    for (const Case& expected : cases)
    {
        EXPECT_EQ(expected.Track.Sample(expected.Time), expected.Value) << "case " << &expected - cases;
    }
}

TEST(KeyTrack, GoesOverBetweenWholeNumbersAndVectors)
{
    // Falls by half of 3999999990, a difference that fits neither a signed 32-bit number nor a
    // float exactly.
    EXPECT_EQ((qzKeyTrack<uint32_t>{{0, 100}, {4000000000, 10}}.Sample(50)), 2000000005u);
    // 0.99 is cut to 0, not rounded to 1.
    EXPECT_EQ((qzKeyTrack<uint32_t>{{0, 100}, {0, 1}}.Sample(99)), 0u);
    EXPECT_EQ((qzKeyTrack<glm::vec3>{{0, 100}, {{0, 0, 0}, {2, 4, 8}}}.Sample(50)), glm::vec3(1, 2, 4));
}
