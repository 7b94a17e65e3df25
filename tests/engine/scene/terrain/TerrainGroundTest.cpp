#include "engine/scene/terrain/TerrainGround.h"
#include "tests/engine/scene/terrain/Hills.h"

#include <gtest/gtest.h>

using namespace QZ3D;

TEST(TerrainGround, HeightsAndRaysAgree)
{
    TerrainGround ground;
    ground.Load(MakeHills(3, 2)); // 48 by 32
    // Quarters of cells: inside of triangles, on their edges and corners, at borders of chunks and all around the edge.
    for (float x = -24.0f; x <= 24.0f; x += 0.5f)
    {
        for (float z = -16.0f; z <= 16.0f; z += 0.5f)
        {
            float height = ground.GetHeight(x, z);
            ASSERT_NEAR(height, GetHillHeight(x, z), 0.2f) << x << ", " << z;
            for (const glm::vec3& from : {glm::vec3(0, 50, 0), glm::vec3(10, 50, 3), glm::vec3(-7, 30, 20)})
            {
                glm::vec3 point(x, height, z);
                std::optional<glm::vec3> hit = ground.Pick({point + from, -from}, 2.0f);
                ASSERT_TRUE(hit) << x << ", " << z << " from " << from.x;
                ASSERT_LT(glm::distance(*hit, point), 1e-3f) << x << ", " << z << " from " << from.x;
            }
        }
    }
}
