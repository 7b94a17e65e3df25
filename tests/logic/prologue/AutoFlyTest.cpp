/*
 * Checks MakeFlight, which turns a start and a list of points into steps with a place, a facing
 * and a roll. A good path must run from its start to its end without a jump between steps, and one
 * that cannot be flown must give no steps at all.
 */
#include "logic/prologue/AutoFly.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <gtest/gtest.h>
#include <limits>

TEST(AutoFlyTest, TheWayIsRoundAndSteady)
{
    constexpr glm::vec3 start(0, 1, 0), end(0, 5, -40);
    const FlyPoint path[] = {{0.2f, 0.3f, {0, 9, 40}}, {0, 0.2f, {40, 9, 40}}, {0, 0.3f, end}};
    const std::vector<CarriedStep> steps = MakeFlight(start, path);
    ASSERT_FALSE(steps.empty());
    EXPECT_LT(glm::distance(steps.front().Place, start), 0.01f);
    EXPECT_LT(glm::distance(steps.back().Place, end), 0.01f);
    for (size_t i = 1; i < steps.size(); ++i)
    {
        const glm::vec3 way = steps[i].Place - steps[i - 1].Place;
        ASSERT_LT(glm::length(glm::vec2(way.x, way.z)), 0.301f) << i;
        // The remainder folds the difference into half a turn either way, so a facing that goes
        // from 6.27 to 0.01 counts as about 0.02 and not as a whole turn back.
        ASSERT_LT(std::fabs(std::remainder(steps[i].Facing - steps[i - 1].Facing, 6.2831853f)), 0.06f) << i;
        ASSERT_LT(std::fabs(steps[i].Roll - steps[i - 1].Roll), 0.05f) << i;
    }
}

TEST(AutoFlyTest, AWayThatNeverEndsIsNone)
{
    constexpr float notANumber = std::numeric_limits<float>::quiet_NaN();
    EXPECT_TRUE(MakeFlight({}, {}).empty());
    for (const FlyPoint& point :
         {FlyPoint{0, 0, {9, 0, 9}}, FlyPoint{0, -1, {9, 0, 9}}, FlyPoint{0, 1, {1e9f, 0, 0}},
          FlyPoint{0, 1, {notANumber, 0, 0}}, FlyPoint{0, notANumber, {9, 0, 9}}, FlyPoint{0, 1, {}}})
    {
        EXPECT_TRUE(MakeFlight({}, {&point, 1}).empty()) << point.Speed << " " << point.Place.x;
    }
}
