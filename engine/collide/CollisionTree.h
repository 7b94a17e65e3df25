#pragma once

#include "engine/collide/BoundsTree.h"

#include <array>
#include <cstdint>
#include <glm/vec3.hpp>
#include <vector>

namespace QZ3D
{
// What lies in a box: another node, or a run in the tree's list of triangles.
struct ChildWord
{
    static constexpr uint32_t MaxTriangles = 1u << 28;

    static constexpr ChildWord Node(uint32_t index) { return {index << 1}; }
    static constexpr ChildWord Run(uint32_t first, uint32_t count) { return {first << 4 | count << 1 | 1}; }

    constexpr bool IsRun() const { return Bits & 1; }
    constexpr uint32_t NodeIndex() const { return Bits >> 1; }
    constexpr uint32_t RunFirst() const { return Bits >> 4; }
    constexpr uint32_t RunCount() const { return Bits >> 1 & 7; }

    uint32_t Bits;
};

// Four boxes side by side, so that a ray is tested against all of them at once. Boxes without a child are empty.
template <typename Number>
struct alignas(16) CollisionNode
{
    std::array<std::array<Number, 4>, 6> Planes; // lower x, y, z, upper x, y, z
    std::array<ChildWord, 4> Children;
};

// Planes are counted in steps from the origin.
struct CollisionGrid
{
    glm::vec3 Origin{0.0f}, Step{1.0f};
    glm::vec3 Reach{0.0f}; // the largest count
};

// Boxes within boxes around the triangles of a mesh. At most `RunLength` triangles share the innermost ones.
template <typename Number, uint32_t RunLength>
class BoxTree
{
public:
    explicit BoxTree(const BoundsTree& source);

    size_t GetUsedBytes() const { return Nodes.size() * sizeof(Nodes[0]) + Triangles.size() * sizeof(Triangles[0]); }

    std::vector<CollisionNode<Number>> Nodes; // the root is the first
    std::vector<uint32_t> Triangles;          // in the order of the source
    CollisionGrid Grid;

private:
    uint32_t AddNode(const BoundsTree& source, uint32_t sourceNode);
    void SetBox(std::array<std::array<Number, 4>, 6>& planes, uint32_t place, const qzBoundingBox& box) const;
};

// With leaves each triangle has a box of its own. Quantized planes are 16-bit numbers.
using CollisionTree = BoxTree<float, 1>;
using NoLeafCollisionTree = BoxTree<float, 4>;
using QuantizedCollisionTree = BoxTree<uint16_t, 1>;
using QuantizedNoLeafCollisionTree = BoxTree<uint16_t, 4>;
}
