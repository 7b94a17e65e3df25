/*
 * Checks a mesh, halves it into a BoundsTree and turns that into one of four ray trees, chosen by
 * `Quantized` and `NoLeaf`. Both members are emptied before the check, so a refused mesh leaves no
 * earlier tree behind.
 */
#include "engine/collide/CollisionModel.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/vector_relational.hpp>

namespace QZ3D
{
namespace
{
// Farther out, areas and distances are no longer numbers.
constexpr float Farthest = 1e18f;

bool IsSound(const CollisionModelDesc& desc)
{
    auto isSound = [&](uint32_t vertex)
    {
        // The index is tested before it is used. NaN fails the comparison too.
        return vertex < desc.Vertices.size() &&
               glm::all(glm::lessThanEqual(glm::abs(desc.Vertices[vertex]), glm::vec3(Farthest)));
    };
    return !desc.Triangles.empty() && desc.Triangles.size() <= ChildWord::MaxTriangles &&
           std::ranges::all_of(desc.Triangles, [&](const glm::uvec3& corners)
                               { return isSound(corners.x) && isSound(corners.y) && isSound(corners.z); });
}
}

bool CollisionModel::Build(const CollisionModelDesc& desc)
{
    Tree = {};
    Source.reset();
    if (!IsSound(desc))
    {
        return false;
    }
    Source.emplace().Build(desc.Triangles, desc.Vertices, desc.SplitAtMean);
    if (desc.Quantized)
    {
        desc.NoLeaf ? void(Tree.emplace<QuantizedNoLeafCollisionTree>(*Source))
                    : void(Tree.emplace<QuantizedCollisionTree>(*Source));
    }
    else
    {
        desc.NoLeaf ? void(Tree.emplace<NoLeafCollisionTree>(*Source)) : void(Tree.emplace<CollisionTree>(*Source));
    }
    if (!desc.KeepSource)
    {
        // The tree has its own copy of the triangle order and needs the source no longer.
        Source.reset();
    }
    return true;
}
}
