#include "engine/collide/CollisionModel.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace QZ3D;

TEST(CollisionModel, RefusesABrokenMesh)
{
    const std::vector<glm::uvec3> triangle{{0, 1, 2}};
    const std::vector<glm::vec3> good{{0, 0, 0}, {0, 0, 1}, {1, 0, 0}};
    const struct
    {
        const char* Name;
        std::vector<glm::uvec3> Triangles;
        std::vector<glm::vec3> Vertices;
        bool Sound;
    } cases[] = {
        {"sound", triangle, good, true},
        {"no triangles", {}, good, false},
        {"no vertices", triangle, {}, false},
        {"a vertex is missing", {{0, 1, 3}}, good, false},
        {"not a number", triangle, {{0, 0, 0}, {0, NAN, 1}, {1, 0, 0}}, false},
        {"infinite", triangle, {{0, 0, 0}, {0, 0, 1}, {-INFINITY, 0, 0}}, false},
    };
    CollisionModel model;
    for (const auto& [name, triangles, vertices, sound] : cases)
    {
        EXPECT_EQ(model.Build({.Triangles = triangles, .Vertices = vertices}), sound) << name;
        EXPECT_EQ(model.GetTree().index() != 0, sound) << name;
    }
}
