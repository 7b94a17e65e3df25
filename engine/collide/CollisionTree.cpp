/*
 * Folds a binary BoundsTree into a tree whose nodes have up to four children, with planes as
 * floats or as 16-bit steps on a grid. The constructor lays the grid over the root's box, then
 * AddNode works downwards by recursion: a Family picks the source nodes that become children,
 * SetBox writes their planes, and each becomes a run or a further node. Runs are places in the
 * copied triangle list, so its order must not change afterwards.
 */
#include "engine/collide/CollisionTree.h"

#include <algorithm>
#include <glm/common.hpp>
#include <limits>
#include <span>
#include <type_traits>

namespace QZ3D
{
namespace
{
template <typename Number>
constexpr float Largest = float(std::numeric_limits<Number>::max());

template <typename Number>
CollisionGrid MakeGrid(const qzBoundingBox& box)
{
    if constexpr (std::is_floating_point_v<Number>)
    {
        // Floats stay in model units, with origin 0 and step 1.
        return {.Reach = glm::max(glm::abs(box.Min), glm::abs(box.Max))};
    }
    else
    {
        CollisionGrid grid{.Origin = box.Min, .Reach = glm::vec3(Largest<Number>)};
        for (int axis = 0; axis < 3; ++axis)
        {
            constexpr float flat = 1e-10f;
            float extent = box.Max[axis] - box.Min[axis];
            // An extent of 131070 gives steps of 2. A flat axis gets 1, because SetBox divides by
            // the step.
            grid.Step[axis] = extent > flat ? extent / Largest<Number> : 1.0f;
        }
        return grid;
    }
}

// The nodes of the source that become the children of one node, in their order there.
class Family
{
public:
    // Each opening replaces one member by two, so three openings fill the family. A root that is
    // short enough for a run stays the only member.
    Family(const BoundsTree& source, uint32_t root, uint32_t runLength) : Source(source), Members{root}
    {
        while (Count < Members.size())
        {
            uint32_t largest = FindLargest(runLength);
            if (largest == Count)
            {
                return; // all that is left are runs
            }
            Open(largest);
        }
    }

    std::span<const uint32_t> GetMembers() const { return std::span(Members).first(Count); }

private:
    // A ray is most likely to enter the largest box: its halves are worth a look at once.
    uint32_t FindLargest(uint32_t runLength) const
    {
        // `Count` is no member's place, so it means that none can be opened.
        uint32_t largest = Count;
        float largestArea = -1.0f;
        for (uint32_t i = 0; i < Count; ++i)
        {
            const BoundsTreeNode& node = Source.Nodes[Members[i]];
            glm::vec3 size = node.Box.Max - node.Box.Min;
            float area = size.x * size.y + size.y * size.z + size.z * size.x;
            if (node.Count > runLength && area > largestArea)
            {
                largest = i;
                largestArea = area;
            }
        }
        return largest;
    }

    void Open(uint32_t place)
    {
        uint32_t positive = Source.Nodes[Members[place]].Positive;
        // Later members move up by one, so the halves stand where their parent stood: opening B in
        // A, B, C gives A, both halves of B, C.
        std::copy_backward(Members.begin() + place, Members.begin() + Count, Members.begin() + Count + 1);
        Members[place] = positive;
        Members[place + 1] = positive + 1;
        ++Count;
    }

    const BoundsTree& Source;
    std::array<uint32_t, 4> Members;
    uint32_t Count = 1;
};
}

template <typename Number, uint32_t RunLength>
BoxTree<Number, RunLength>::BoxTree(const BoundsTree& source)
    : Triangles(source.Triangles), Grid(MakeGrid<Number>(source.Nodes[0].Box))
{
    AddNode(source, 0);
    Nodes.shrink_to_fit();
}

template <typename Number, uint32_t RunLength>
uint32_t BoxTree<Number, RunLength>::AddNode(const BoundsTree& source, uint32_t sourceNode)
{
    uint32_t index = uint32_t(Nodes.size());
    // Taking the place before the recursion makes the root node 0. The node itself is filled in a
    // local, since adding children may move the vector's storage.
    Nodes.emplace_back();
    CollisionNode<Number> node;
    node.Children.fill(ChildWord::Run(0, 0));
    for (int axis = 0; axis < 3; ++axis)
    {
        node.Planes[axis].fill(std::numeric_limits<Number>::max());
        node.Planes[axis + 3].fill(std::numeric_limits<Number>::lowest());
    }
    const Family family(source, sourceNode, RunLength);
    uint32_t place = 0;
    for (uint32_t member : family.GetMembers())
    {
        const BoundsTreeNode& child = source.Nodes[member];
        SetBox(node.Planes, place, child.Box);
        node.Children[place++] = child.Count <= RunLength ? ChildWord::Run(child.First, child.Count)
                                                          : ChildWord::Node(AddNode(source, member));
    }
    Nodes[index] = node;
    return index;
}

template <typename Number, uint32_t RunLength>
void BoxTree<Number, RunLength>::SetBox(std::array<std::array<Number, 4>, 6>& planes, uint32_t place,
                                        const qzBoundingBox& box) const
{
    glm::vec3 lower = (box.Min - Grid.Origin) / Grid.Step, upper = (box.Max - Grid.Origin) / Grid.Step;
    if constexpr (!std::is_floating_point_v<Number>)
    {
        // Rounding goes outwards so that no box shrinks: 2.3 to 5.6 becomes 2 to 6. The cap keeps
        // rounding errors within 16 bits.
        upper = glm::min(glm::ceil(upper), glm::vec3(Largest<Number>)); // the lower ones are cut off below
    }
    for (int axis = 0; axis < 3; ++axis)
    {
        planes[axis][place] = Number(lower[axis]);
        planes[axis + 3][place] = Number(upper[axis]);
    }
}

// The templates are defined in this source file, so another combination needs its own line here.
template class BoxTree<float, 1>;
template class BoxTree<float, 4>;
template class BoxTree<uint16_t, 1>;
template class BoxTree<uint16_t, 4>;
}
