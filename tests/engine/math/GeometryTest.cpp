/*
 * Tests boxes, view planes, segments and rays, and the fast sine, against results that can be
 * worked out by hand. The cases lie mostly at the borders: touching, just missing, parallel, or
 * outside the usual range of numbers.
 */
#include "engine/math/FastSin.h"
#include "engine/math/Geometry.h"
#include "engine/math/Transform.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace QZ3D;

TEST(Geometry, EnclosesATurnedBox)
{
    // z turns to x and x to -z, then everything moves up by 10.
    glm::mat4 matrix = ComposeMatrix({.Rotation = MakeAxisRotation(AxisY, HalfPi), .Translation = {0, 10, 0}});
    // The new x is the old z, 3 to 6; y is 2 to 5 raised by 10; the new z is minus the old x, so 1
    // to 4 becomes -4 to -1 and the ends change places.
    qzBoundingBox moved = TransformBox(matrix, {{1, 2, 3}, {4, 5, 6}});
    EXPECT_LT(glm::distance(moved.Min, glm::vec3(3, 12, -4)), 1e-5f);
    EXPECT_LT(glm::distance(moved.Max, glm::vec3(6, 15, -1)), 1e-5f);
}

TEST(Geometry, SortsBoxesIntoTheView)
{
    // The cube from -10 to 10.
    const Frustum planes({Plane(-1, 0, 0, -10), Plane(1, 0, 0, -10), Plane(0, 1, 0, -10), Plane(0, -1, 0, -10),
                          Plane(0, 0, -1, -10), Plane(0, 0, 1, -10)});
    // The planes are positive outside: -x - 10 rises above 0 once x falls below -10.
    EXPECT_EQ(planes.Test({{-1, -1, -1}, {1, 1, 1}}), FrustumTest::Inside);
    EXPECT_EQ(planes.Test({{9, -1, -1}, {11, 1, 1}}), FrustumTest::Intersecting);
    EXPECT_EQ(planes.Test({{-1, -1, -11}, {1, 1, -9}}), FrustumTest::Intersecting);
    // Has its corners outside the cube but encloses it, so it must not be rejected.
    EXPECT_EQ(planes.Test({{-20, -20, -20}, {20, 20, 20}}), FrustumTest::Intersecting);
    EXPECT_EQ(planes.Test({{-1, 11, -1}, {1, 12, 1}}), FrustumTest::Outside);
    EXPECT_EQ(planes.Test({{-12, -1, -1}, {-11, 1, 1}}), FrustumTest::Outside);
}

TEST(Geometry, CutsABoxWithASegment)
{
    const qzBoundingBox box{{0, 0, 0}, {2, 2, 2}};
    // In the last case y is x + 2.5, so where x enters the box at 0, y has already passed 2.
    // Comparing the ranges of x, y and z alone would call it a hit.
    const struct
    {
        glm::vec3 A, B;
        bool Hit;
    } cases[] = {
        {{-1, 1, 1}, {3, 1, 1}, true},        // through it
        {{1, 1, 1}, {1, 1, 1}, true},         // a point inside
        {{3, 3, 3}, {3, 3, 3}, false},        // a point outside
        {{-1, 1, 1}, {0, 1, 1}, true},        // up to a face
        {{-2, 1, 1}, {-0.5f, 1, 1}, false},   // ends before it
        {{-1, 1.5f, 1}, {1, 3.5f, 1}, false}, // past an edge, within the reach of every axis
    };
    for (const auto& [a, b, hit] : cases)
    {
        EXPECT_EQ(SegmentIntersectsBox(box, a, b), hit) << a.x << ' ' << a.y << " to " << b.x << ' ' << b.y;
    }
}

TEST(Geometry, MeetsAPlaneAhead)
{
    const Plane ground(0, 1, 0, -2); // y = 2
    // The direction need not have length 1: two steps of (1, -2, 0) lead from (1, 6, 1) to (3, 2,
    // 1).
    EXPECT_EQ(RayIntersectsPlane({{1, 6, 1}, {1, -2, 0}}, ground), glm::vec3(3, 2, 1));
    EXPECT_EQ(RayIntersectsPlane({{1, 2, 1}, {0, -1, 0}}, ground), glm::vec3(1, 2, 1)); // starts on it
    // The plane lies behind this ray, and the next one runs parallel to it.
    EXPECT_FALSE(RayIntersectsPlane({{1, 6, 1}, {0, 1, 0}}, ground));
    EXPECT_FALSE(RayIntersectsPlane({{1, 6, 1}, {1, 0, 0}}, ground));
}

TEST(FastSin, FollowsTheSineToATenthOfADegree)
{
    for (float angle = -20.0f; angle < 20.0f; angle += 0.013f)
    {
        // Rounding to a tenth of a degree is off by at most 0.05 degrees, about 0.00087 in
        // radians, and the sine changes no faster than its angle.
        EXPECT_NEAR(FastSin(angle), std::sin(angle), 0.0009f) << angle;
    }
    EXPECT_EQ(FastSin(HalfPi), 1.0f);
    EXPECT_EQ(FastSin(-HalfPi), -1.0f);
    EXPECT_EQ(FastSin(359.96f * TwoPi / 360.0f), 0.0f); // rounds up to the whole turn
    // Neither this nor NaN can become a whole number of tenths in an int; both must give 0.
    EXPECT_EQ(FastSin(1e30f), 0.0f);
    EXPECT_EQ(FastSin(std::nanf("")), 0.0f);
}
