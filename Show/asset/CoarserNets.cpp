#include "Show/asset/CoarserNets.h"

#include <meshoptimizer.h>

// In each corner, the search for coarser nets compares all triangles with each other. Where a damaged file lets all of
// its triangles meet in one, that would hold up the game for many seconds.
static bool IsSearchShort(size_t vertexCount, const std::vector<uint16_t>& indices)
{
    constexpr size_t mostPairs = 20'000'000; // some milliseconds; the largest sound models have a million or two
    std::vector<size_t> triangles(vertexCount);
    size_t pairs = 0;
    for (uint16_t index : indices)
    {
        pairs += triangles[index]++;
    }
    return pairs <= mostPairs;
}

std::vector<CoarserNet> MakeCoarserNets(const std::vector<ModelVertex>& vertices, const std::vector<uint16_t>& indices)
{
    std::vector<CoarserNet> nets;
    if (indices.empty() || !IsSearchShort(vertices.size(), indices))
    {
        return nets;
    }
    const float* positions = &vertices.front().Position.x;
    const float size = meshopt_simplifyScale(positions, vertices.size(), sizeof(ModelVertex));
    size_t finer = indices.size();
    for (float allowed : {0.005f, 0.01f, 0.02f, 0.04f, 0.08f})
    {
        CoarserNet net{std::vector<ModelVertex>(vertices.size()), std::vector<uint16_t>(indices.size()), 0};
        net.Indices.resize(meshopt_simplify(net.Indices.data(), indices.data(), indices.size(), positions,
                                            vertices.size(), sizeof(ModelVertex), 0, allowed / size, 0, &net.Error));
        if (net.Indices.empty() || net.Indices.size() > finer * 3 / 4) // it would save less than its memory is worth
        {
            continue;
        }
        finer = net.Indices.size();
        net.Error *= size;
        net.Vertices.resize(meshopt_optimizeVertexFetch(net.Vertices.data(), net.Indices.data(), net.Indices.size(),
                                                        vertices.data(), vertices.size(), sizeof(ModelVertex)));
        nets.push_back(std::move(net));
    }
    return nets;
}
