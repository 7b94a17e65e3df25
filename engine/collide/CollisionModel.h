#pragma once

#include "engine/collide/CollisionTree.h"

#include <optional>
#include <span>
#include <variant>

namespace QZ3D
{
struct CollisionModelDesc
{
    std::span<const glm::uvec3> Triangles; // three vertices each
    std::span<const glm::vec3> Vertices;
    bool SplitAtMean = false; // of the corners, not in the middle of the box
    bool NoLeaf = true;
    bool Quantized = true;
    bool KeepSource = false;
};

// What a MeshRayCollider needs to know of a mesh. The mesh itself stays with its owner.
class CollisionModel
{
public:
    using AnyTree = std::variant<std::monostate, CollisionTree, NoLeafCollisionTree, QuantizedCollisionTree,
                                 QuantizedNoLeafCollisionTree>;

    // False, and an empty model, for a mesh without triangles or with a corner that is missing or infinitely far.
    bool Build(const CollisionModelDesc& desc);

    const AnyTree& GetTree() const { return Tree; }
    const std::optional<BoundsTree>& GetSource() const { return Source; } // there if the request said so

private:
    AnyTree Tree;
    std::optional<BoundsTree> Source;
};
}
