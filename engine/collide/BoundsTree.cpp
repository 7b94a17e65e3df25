/*
 * Builds a binary tree of bounding boxes over triangles, down to one triangle per leaf. Build()
 * lists the triangle numbers and puts a root over the whole list. Subdivide() then boxes a node's
 * stretch of the list, has Split() reorder it in place and gives each child one part. The caller's
 * triangles stay in their order.
 */
#include "engine/collide/BoundsTree.h"

#include <bit>
#include <cfloat>
#include <numeric>

namespace QZ3D
{
namespace
{
int LongestAxis(const qzBoundingBox& box)
{
    glm::vec3 extents = (box.Max - box.Min) * 0.5f;
    int axis = extents.x < extents.y ? 1 : 0;
    return extents[axis] < extents.z ? 2 : axis;
}

class TriangleTreeBuilder
{
public:
    TriangleTreeBuilder(BoundsTree& tree, std::span<const glm::uvec3> triangles, std::span<const glm::vec3> vertices,
                        bool splitAtMean)
        : Tree(tree), Triangles(triangles), Vertices(vertices), SplitAtMean(splitAtMean)
    {
    }

    void Subdivide(uint32_t index, uint32_t depth)
    {
        // A copy, because the pushes below add to the same array; it is written back before the
        // children are visited.
        BoundsTreeNode node = Tree.Nodes[index];
        std::span<uint32_t> list = std::span(Tree.Triangles).subspan(node.First, node.Count);
        node.Box = ComputeBox(list);
        if (node.Count > 1)
        {
            node.Positive = uint32_t(Tree.Nodes.size());
            uint32_t positives = Split(list, node.Box, depth);
            Tree.Nodes.push_back({.First = node.First, .Count = positives});
            Tree.Nodes.push_back({.First = node.First + positives, .Count = node.Count - positives});
        }
        Tree.Nodes[index] = node;
        // 0 marks a leaf, which works because node 0 is the root and never a child.
        if (node.Positive)
        {
            Subdivide(node.Positive, depth + 1);
            Subdivide(node.Positive + 1, depth + 1);
        }
    }

private:
    qzBoundingBox ComputeBox(std::span<const uint32_t> list) const
    {
        // Inside out, so that the first corner sets both ends.
        qzBoundingBox box{glm::vec3(FLT_MAX), glm::vec3(-FLT_MAX)};
        for (uint32_t triangle : list)
        {
            for (int corner = 0; corner < 3; ++corner)
            {
                box.Include(Vertices[Triangles[triangle][corner]]);
            }
        }
        return box;
    }

    // Brings the triangles beyond the split to the front and returns their number. Both sides get at least one.
    uint32_t Split(std::span<uint32_t> list, const qzBoundingBox& box, uint32_t depth) const
    {
        uint32_t count = uint32_t(list.size());
        // The bit width is the number of even halvings that bring count down to 1, for example 3
        // for 5 triangles (5, 3, 2, 1).
        if (depth + std::bit_width(count - 1) >= BoundsTree::MaxDepth)
        {
            return count / 2; // only even halves end in time
        }
        int axis = LongestAxis(box);
        float split = SplitValue(list, box, axis);
        uint32_t positives = 0;
        for (uint32_t& triangle : list)
        {
            if (PrimitiveValue(triangle, axis) > split)
            {
                // The other slot holds this triangle or one that failed the test before. Values 2,
                // 7, 3, 9 with split 5 become 7, 9, 3, 2, and 2 is returned.
                std::swap(triangle, list[positives++]);
            }
        }
        // When all fall on one side, a cut in the middle keeps the recursion finite.
        return positives == 0 || positives == count ? count / 2 : positives;
    }

    float SplitValue(std::span<const uint32_t> list, const qzBoundingBox& box, int axis) const
    {
        if (!SplitAtMean)
        {
            return (box.Min[axis] + box.Max[axis]) * 0.5f;
        }
        float sum = 0.0f;
        for (uint32_t triangle : list)
        {
            sum += CornerSum(triangle, axis);
        }
        return sum / (3.0f * float(list.size()));
    }

    float PrimitiveValue(uint32_t triangle, int axis) const { return CornerSum(triangle, axis) * 0.33333334f; }

    float CornerSum(uint32_t triangle, int axis) const
    {
        const glm::uvec3& corners = Triangles[triangle];
        return Vertices[corners.x][axis] + Vertices[corners.y][axis] + Vertices[corners.z][axis];
    }

    BoundsTree& Tree;
    std::span<const glm::uvec3> Triangles;
    std::span<const glm::vec3> Vertices;
    bool SplitAtMean;
};
}

void BoundsTree::Build(std::span<const glm::uvec3> triangles, std::span<const glm::vec3> vertices, bool splitAtMean)
{
    Triangles.resize(triangles.size());
    std::iota(Triangles.begin(), Triangles.end(), 0u);
    Nodes.clear();
    // One leaf per triangle makes 2n - 1 nodes, so 5 for 3 triangles; there must be at least one
    // triangle.
    Nodes.reserve(2 * triangles.size() - 1);
    Nodes.push_back({.Count = uint32_t(triangles.size())});
    TriangleTreeBuilder(*this, triangles, vertices, splitAtMean).Subdivide(0, 0);
}
}
