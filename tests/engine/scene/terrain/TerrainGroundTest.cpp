/*
 * Asks the loaded ground for heights and for the points that rays hit, and compares both with the
 * formula of the hills and with each other. It also covers places off the map, ground that is
 * empty or cleared, and ridges where a ray could meet several slopes.
 */
#include "engine/scene/terrain/TerrainGround.h"
#include "tests/engine/scene/terrain/Hills.h"

#include <cfloat>
#include <gtest/gtest.h>

using namespace QZ3D;

// Quarters of cells: inside of triangles, on their edges and corners, on the borders of chunks and of the map.
TEST(TerrainGround, HeightsAndRaysAgreeEverywhere)
{
    TerrainGround ground;
    ground.Load(MakeHills(3, 2));
    // Three by two chunks of 16 units each. Steps of 0.5 are exact in binary, so the loops reach
    // the borders and the comparisons with them hold.
    constexpr float right = 24, top = 16;
    for (float x = -right; x <= right; x += 0.5f)
    {
        for (float z = -top; z <= top; z += 0.5f)
        {
            // GetHeight follows flat triangles and the formula a curve, hence the wide tolerance
            // of 0.2 here and the narrow one for the rays.
            const glm::vec3 point(x, ground.GetHeight(x, z), z);
            ASSERT_NEAR(point.y, GetHillHeight(x, z), 0.2f) << x << ", " << z;
            const bool atEdge = std::fabs(x) == right || std::fabs(z) == top; // only a ray straight down is sure to hit
            for (const glm::vec3& from : {glm::vec3(0, 50, 0), glm::vec3(10, 50, 3), glm::vec3(-7, 30, 20)})
            {
                // The direction is not of unit length and the limit counts in its lengths: the
                // ground is met at 1, well before 2.
                std::optional<glm::vec3> hit = ground.Pick({point + from, -from}, 2.0f);
                ASSERT_TRUE(hit || (atEdge && from.x != 0)) << x << ", " << z << " from " << from.x;
                ASSERT_TRUE(!hit || glm::distance(*hit, point) < 1e-3f) << x << ", " << z << " from " << from.x;
            }
        }
    }
}

TEST(TerrainGround, NothingIsBesideTheMap)
{
    // The ground at the origin is 2 high, so this ray meets it after 48 units: out of reach with
    // 40, within reach with 100.
    const qzRay down{{0, 50, 0}, {0, -1, 0}};
    TerrainGround ground;
    EXPECT_EQ(ground.GetHeight(0, 0), 0);
    EXPECT_FALSE(ground.Pick(down, 100));

    ground.Load(MakeHills(1, 1));
    EXPECT_NE(ground.GetHeight(0, 0), 0);
    EXPECT_FALSE(ground.Pick(down, 40)) << "too far";
    EXPECT_FALSE(ground.Pick({{0, -50, 0}, {0, 1, 0}}, 100)) << "from below";
    // Just past each border at 8, and numbers that no index of a cell can hold.
    for (auto [x, z] :
         {std::pair(8.01f, 0.0f), {-8.01f, 0.0f}, {0.0f, 8.01f}, {0.0f, -8.01f}, {FLT_MAX, 0.0f}, {NAN, NAN}})
    {
        EXPECT_EQ(ground.GetHeight(x, z), 0) << x << ", " << z;
        EXPECT_FALSE(ground.Pick({{x, 50, z}, {0, -1, 0}}, 100)) << x << ", " << z;
    }

    ground.Clear();
    EXPECT_EQ(ground.GetHeight(0, 0), 0);
    EXPECT_FALSE(ground.Pick(down, 100));
}

// One chunk with a ridge that hides what is behind it.
TEST(TerrainGround, RaysStopAtTheNearestSlope)
{
    // The ridges are columns 2 and 6, 4 high, and fall to 0 within one cell. Height keeps the
    // hills while GroundHeight changes, so the rays show which of the two the ground uses.
    TerrainContent ridges = MakeHills(1, 1);
    for (uint32_t i = 0; i < CellsPerChunk; ++i)
    {
        for (uint32_t corner = 0; corner < 4; ++corner)
        {
            uint32_t column = i % ChunkCells + corner % 2;
            ridges.Cells[i].Corners[corner].GroundHeight = column % 4 == 2 ? 4.0f : 0.0f; // at x = -4 and 4
        }
    }
    TerrainGround ground;
    ground.Load(ridges);
    for (float z = -7.5f; z < 8; z += 0.25f)
    {
        // The slope rises from 0 at x = -6 to 4 at x = -4, so a ray at height 3 meets it at -4.5.
        // Further on it would also cross the far side at -3.5 and the second ridge, which must not
        // be returned.
        std::optional<glm::vec3> fromLeft = ground.Pick({{-8, 3, z}, {1, 0, 0}}, 16);
        std::optional<glm::vec3> fromRight = ground.Pick({{8, 3, z}, {-1, 0, 0}}, 16);
        ASSERT_TRUE(fromLeft && fromRight);
        EXPECT_NEAR(fromLeft->x, -4.5f, 1e-4f);
        EXPECT_NEAR(fromRight->x, 4.5f, 1e-4f);
    }
}
