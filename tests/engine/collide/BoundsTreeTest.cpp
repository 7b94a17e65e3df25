#include "engine/collide/BoundsTree.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace QZ3D;

namespace
{
// Small triangles at these places along z.
BoundsTree BuildRow(const std::vector<float>& places, bool splitAtMean)
{
    std::vector<glm::vec3> vertices;
    std::vector<glm::uvec3> triangles;
    for (float z : places)
    {
        uint32_t first = uint32_t(vertices.size());
        vertices.insert(vertices.end(), {{0, 0, z}, {0, 1, z}, {1, 0, z}});
        triangles.push_back({first, first + 1, first + 2});
    }
    BoundsTree tree;
    tree.Build(triangles, vertices, splitAtMean);
    return tree;
}
}

TEST(BoundsTree, PutsWhatLiesBeyondTheSplitFirst)
{
    const struct
    {
        std::vector<float> Places;
        bool SplitAtMean;
        uint32_t Positives;
        std::vector<uint32_t> Order;
    } cases[] = {
        {{0, 4, 5, 10}, false, 1, {3, 1, 2, 0}}, // the third lies on the split and not beyond it
        {{0, 4, 5, 10}, true, 2, {3, 2, 1, 0}},
        {{7, 7, 7, 7, 7}, false, 2, {0, 1, 2, 3, 4}}, // nothing lies beyond: even halves
    };
    for (const auto& [places, splitAtMean, positives, order] : cases)
    {
        BoundsTree tree = BuildRow(places, splitAtMean);
        EXPECT_EQ(tree.Nodes.size(), 2 * places.size() - 1);
        EXPECT_EQ(tree.Nodes[tree.Nodes[0].Positive].Count, positives);
        EXPECT_EQ(tree.Triangles, order);
    }
}

TEST(BoundsTree, HasNoLongBranch)
{
    std::vector<float> places;
    for (int i = 0; i < 120; ++i)
    {
        places.push_back(std::ldexp(1.0f, i)); // only the last of them lies beyond the middle
    }
    BoundsTree tree = BuildRow(places, false);
    std::vector<uint32_t> depths(tree.Nodes.size());
    for (size_t i = 0; i < tree.Nodes.size(); ++i)
    {
        if (uint32_t positive = tree.Nodes[i].Positive)
        {
            depths[positive] = depths[positive + 1] = depths[i] + 1;
        }
        EXPECT_LE(depths[i], BoundsTree::MaxDepth);
    }
}
