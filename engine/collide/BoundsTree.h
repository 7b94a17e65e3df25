#pragma once

#include "engine/math/Geometry.h"

#include <cstdint>
#include <glm/vec3.hpp>
#include <span>
#include <vector>

namespace QZ3D
{
// Triangles that lie together, and the box around them.
struct BoundsTreeNode
{
    qzBoundingBox Box{};
    uint32_t First = 0, Count = 0; // in BoundsTree::Triangles
    uint32_t Positive = 0; // the half beyond the split; the other half is the next node. 0 for a single triangle
};

// A mesh halved again and again down to its single triangles: what the trees for rays are made from.
struct BoundsTree
{
    // No branch is longer, whatever the mesh looks like.
    static constexpr uint32_t MaxDepth = 64;

    // A node is split across the longest side of its box: in the middle, or at the mean of its corners.
    void Build(std::span<const glm::uvec3> triangles, std::span<const glm::vec3> vertices, bool splitAtMean);

    std::vector<BoundsTreeNode> Nodes; // the root is the first
    std::vector<uint32_t> Triangles;   // in the order in which a walk along the positive halves meets them
};
}
