#include "engine/collide/MeshRayCollider.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <emmintrin.h>
#include <glm/geometric.hpp>
#include <tuple>
#include <utility>

namespace QZ3D
{
namespace
{
qzRay ToModel(const qzRay& ray, const glm::mat4& world)
{
    glm::vec3 x(world[0]), y(world[1]), z(world[2]), origin = ray.Origin - glm::vec3(world[3]);
    auto turnBack = [&](const glm::vec3& v) { return glm::vec3(glm::dot(v, x), glm::dot(v, y), glm::dot(v, z)); };
    return {turnBack(origin), turnBack(ray.Direction)};
}

__m128 ToFloats(const std::array<float, 4>& numbers)
{
    return _mm_load_ps(numbers.data());
}
__m128 ToFloats(const std::array<uint16_t, 4>& numbers)
{
    __m128i words = _mm_loadl_epi64(reinterpret_cast<const __m128i*>(numbers.data()));
    return _mm_cvtepi32_ps(_mm_unpacklo_epi16(words, _mm_setzero_si128()));
}

// A child to visit. As whole numbers, nearer children compare less; a missed one is negative.
using Visit = int64_t;
constexpr Visit VisitRoot = ChildWord::Node(0).Bits;
ChildWord Child(Visit visit)
{
    return {uint32_t(visit)};
}
float Entry(Visit visit)
{
    return std::bit_cast<float>(uint32_t(visit >> 32));
}

// A ray against the four boxes of a node.
class BoxRay
{
public:
    BoxRay(const qzRay& ray, const CollisionGrid& grid)
    {
        for (int axis = 0; axis < 3; ++axis)
        {
            float origin = (ray.Origin[axis] - grid.Origin[axis]) / grid.Step[axis];
            float direction = ray.Direction[axis] / grid.Step[axis];
            bool backwards = direction < 0.0f;
            // Boxes are entered a little early and left a little late, by more than all that rounding can amount to.
            float slack = (std::fabs(origin) + grid.Reach[axis]) * 0x1p-20f;
            slack = backwards ? -slack : slack;
            direction = std::copysign(std::max(std::fabs(direction), FLT_MIN), direction);
            Planes[axis] = {backwards ? axis + 3 : axis, _mm_set1_ps(origin + slack)};
            Planes[axis + 3] = {backwards ? axis : axis + 3, _mm_set1_ps(origin - slack)};
            Inverse[axis] = _mm_set1_ps(1.0f / direction);
        }
    }

    // Writes the visits to the node's children in falling order, those within `limit` first, and returns their number.
    template <typename Number>
    int Enter(const CollisionNode<Number>& node, float limit, bool nearestFirst, Visit* visits) const
    {
        auto distance = [&](int i)
        { return _mm_mul_ps(_mm_sub_ps(ToFloats(node.Planes[Planes[i].Index]), Planes[i].Origin), Inverse[i % 3]); };
        __m128 entry = _mm_max_ps(_mm_max_ps(distance(0), distance(1)), _mm_max_ps(distance(2), _mm_setzero_ps()));
        __m128 exit = _mm_min_ps(_mm_min_ps(distance(3), distance(4)), _mm_min_ps(distance(5), _mm_set1_ps(limit)));
        __m128 missed = _mm_cmpgt_ps(entry, exit);
        __m128i order = nearestFirst ? _mm_castps_si128(entry) : _mm_setr_epi32(0, 1, 2, 3);
        order = _mm_or_si128(order, _mm_castps_si128(missed));
        __m128i children = _mm_load_si128(reinterpret_cast<const __m128i*>(node.Children.data()));
        _mm_storeu_si128(reinterpret_cast<__m128i*>(visits), _mm_unpacklo_epi32(children, order));
        _mm_storeu_si128(reinterpret_cast<__m128i*>(visits + 2), _mm_unpackhi_epi32(children, order));
        for (auto [a, b] : {std::pair(0, 1), {2, 3}, {0, 2}, {1, 3}, {1, 2}})
        {
            std::tie(visits[b], visits[a]) = std::minmax({visits[a], visits[b]});
        }
        return 4 - std::popcount(unsigned(_mm_movemask_ps(missed)));
    }

private:
    struct Plane
    {
        int Index;
        __m128 Origin;
    };
    Plane Planes[6]; // three that the ray enters by, three that it leaves by
    __m128 Inverse[3];
};
}

void MeshRayCollider::SetPointers(std::span<const glm::uvec3> triangles, std::span<const glm::vec3> vertices)
{
    Triangles = triangles;
    Vertices = vertices;
}

const char* MeshRayCollider::Validate() const
{
    if (Triangles.empty() || Vertices.empty())
    {
        return "no triangles or vertices are set";
    }
    if (MaxDistance < 0.0f)
    {
        return "the maximum distance is negative";
    }
    if (TemporalCoherence && !FirstContact)
    {
        return "temporal coherence needs first contact";
    }
    if (ClosestHit && FirstContact)
    {
        return "closest hit excludes first contact";
    }
    return nullptr;
}

bool MeshRayCollider::Collide(const qzRay& worldRay, const CollisionModel* model, const glm::mat4* world,
                              uint32_t* faceCache)
{
    Contact = false;
    if (Faces)
    {
        Faces->clear();
    }
    if (!model || model->GetTree().index() == 0 || Triangles.empty() || Vertices.empty())
    {
        return false;
    }
    Ray = world ? ToModel(worldRay, *world) : worldRay;
    Limit = MaxDistance;
    StabbedFace cached;
    if (FirstContact && TemporalCoherence && faceCache && *faceCache < Triangles.size() && Meets(*faceCache, cached) &&
        cached.Distance > 0.0f)
    {
        Record(cached);
        return true;
    }
    std::visit([this](const auto& tree) { Walk(tree); }, model->GetTree());
    if (faceCache && Contact && Faces)
    {
        *faceCache = Faces->front().Triangle;
    }
    return true;
}

template <typename Tree>
void MeshRayCollider::Walk(const Tree& tree)
{
    const BoxRay boxRay(Ray, tree.Grid);
    const bool nearestFirst = ClosestHit && !FirstContact;
    std::array<Visit, 3 * BoundsTree::MaxDepth + 4> waiting; // three more for each level, and four of the last
    Visit* end = waiting.data();
    *end++ = VisitRoot;
    while (end != waiting.data())
    {
        Visit visit = *--end;
        ChildWord child = Child(visit);
        if (Entry(visit) > Limit)
        {
            continue;
        }
        if (!child.IsRun())
        {
            end += boxRay.Enter(tree.Nodes[child.NodeIndex()], Limit, nearestFirst, end);
            continue;
        }
        for (uint32_t i = 0; i < child.RunCount(); ++i)
        {
            StabbedFace face;
            if (Meets(tree.Triangles[child.RunFirst() + i], face))
            {
                Record(face);
                if (FirstContact)
                {
                    return;
                }
            }
        }
    }
}

bool MeshRayCollider::Meets(uint32_t triangle, StabbedFace& face) const
{
    constexpr float edgeOn = 0.000001f;
    const glm::uvec3& corners = Triangles[triangle];
    const glm::vec3& a = Vertices[corners.x];
    glm::vec3 ab = Vertices[corners.y] - a, ac = Vertices[corners.z] - a, p = glm::cross(Ray.Direction, ac);
    float determinant = glm::dot(ab, p);
    // From behind all signs are turned round.
    float side = determinant < 0.0f && !Culling ? -1.0f : 1.0f;
    determinant *= side;
    glm::vec3 fromA = Ray.Origin - a, q = glm::cross(fromA, ab);
    float u = glm::dot(fromA, p) * side, v = glm::dot(Ray.Direction, q) * side;
    if (determinant < edgeOn || std::signbit(u) || std::signbit(v) || u + v > determinant)
    {
        return false;
    }
    float scale = 1.0f / determinant;
    face = {triangle, glm::dot(ac, q) * side * scale, u * scale, v * scale};
    return !std::signbit(face.Distance) && face.Distance < Limit;
}

void MeshRayCollider::Record(const StabbedFace& face)
{
    Contact = true;
    if (ClosestHit)
    {
        Limit = face.Distance;
    }
    if (!Faces)
    {
        return;
    }
    if (ClosestHit && !Faces->empty())
    {
        Faces->front() = face;
    }
    else
    {
        Faces->push_back(face);
    }
}
}
