/*
 * Checks the simplified versions of a mesh that stand in for it with fewer triangles. Coarsen
 * sends a practice mesh through the file format first, so the nets are made from vertices and
 * indices as a loaded model has them.
 */
#include "Show/asset/CoarserNets.h"
#include "tests/Show/object/BoxFigures.h"

#include <gtest/gtest.h>

namespace
{
std::vector<CoarserNet> Coarsen(const PracticeMesh& mesh)
{
    const std::string bytes = MakeMeshFile(mesh);
    const std::optional<MeshFile> file = ReadMeshFile(std::as_bytes(std::span(bytes)));
    return file ? MakeCoarserNets(file->Vertices, file->Indices) : std::vector<CoarserNet>();
}
}

TEST(CoarserNets, HaveEverFewerTrianglesThatLieWhereTheModelIs)
{
    const PracticeMesh ball = BoxFigures::MakeBall(glm::vec3(-1), glm::vec3(1), 0);
    const std::vector<CoarserNet> nets = Coarsen(ball);
    EXPECT_GE(nets.size(), 3u);
    size_t size = ball.Indices.size();
    float error = 0;
    for (const CoarserNet& net : nets)
    {
        // The exchange returns the size of the net before and stores this one, so the first net is
        // compared with the ball itself.
        EXPECT_LT(net.Indices.size(), std::exchange(size, net.Indices.size()));
        EXPECT_GT(net.Error, std::exchange(error, net.Error));
        for (size_t i = 0; i < net.Indices.size(); i += 3)
        {
            const auto at = [&](size_t corner) { return net.Vertices.at(net.Indices.at(i + corner)).Position; };
            // The ball has radius 1. With an error of 0.05 the middle of a triangle must stay
            // farther out than 0.85.
            EXPECT_GT(glm::length(at(0) + at(1) + at(2)) / 3, 1 - 3 * net.Error);
        }
    }
}

TEST(CoarserNets, SimpleAndDamagedModelsHaveNone)
{
    EXPECT_TRUE(Coarsen(BoxFigures::MakeBox(glm::vec3(-1), glm::vec3(1), 0)).empty());
    EXPECT_TRUE(Coarsen(BoxFigures::MakeBall(glm::vec3(1), glm::vec3(1), 0)).empty()) << "all in one point";
    EXPECT_TRUE(MakeCoarserNets({}, {}).empty());

    // Each triangle meets all others in one corner: the search would take longer and longer.
    std::vector<ModelVertex> disc(10'000);
    std::vector<uint16_t> indices;
    for (uint16_t i = 1; i < disc.size(); ++i)
    {
        const float angle = float(i) * 4 * QZ3D::HalfPi / float(disc.size() - 1);
        disc[i].Position = {std::cos(angle), std::sin(angle), 0};
        // Corner 0 is the hub. The last triangle, at i = 9999, closes the circle by going back to
        // corner 1.
        indices.insert(indices.end(), {0, i, uint16_t(i + 1u < disc.size() ? i + 1 : 1)});
    }
    EXPECT_TRUE(MakeCoarserNets(disc, indices).empty());
}
