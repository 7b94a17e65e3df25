#include "engine/collide/MeshRayCollider.h"

#include <algorithm>
#include <cmath>
#include <emmintrin.h>
#include <glm/geometric.hpp>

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

// A child that the ray meets, and at least how far away.
struct Visit
{
    ChildWord Child;
    float Entry;
};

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
            bool backwards = std::signbit(direction); // -0.0 counts as a small step back
            // Boxes are entered a little early and left a little late, by more than all that rounding can amount to.
            float slack = (std::fabs(origin) + grid.Reach[axis]) * 0x1p-20f;
            slack = backwards ? -slack : slack;
            direction = std::copysign(std::max(std::fabs(direction), FLT_MIN), direction);
            Planes[axis] = {backwards ? axis + 3 : axis, _mm_set1_ps(origin + slack)};
            Planes[axis + 3] = {backwards ? axis : axis + 3, _mm_set1_ps(origin - slack)};
            Inverse[axis] = _mm_set1_ps(1.0f / direction);
        }
    }

    // Writes the visits to the children that the ray meets within `limit`, the first one last, and returns their
    // number. There must be room for four.
    template <typename Number>
    uint32_t Enter(const CollisionNode<Number>& node, float limit, bool nearestFirst, Visit* visits) const
    {
        auto distance = [&](int i)
        { return _mm_mul_ps(_mm_sub_ps(ToFloats(node.Planes[Planes[i].Index]), Planes[i].Origin), Inverse[i % 3]); };
        __m128 entry = _mm_max_ps(_mm_max_ps(distance(0), distance(1)), _mm_max_ps(distance(2), _mm_setzero_ps()));
        __m128 exit = _mm_min_ps(_mm_min_ps(distance(3), distance(4)), _mm_min_ps(distance(5), _mm_set1_ps(limit)));
        __m128 missed = _mm_cmpgt_ps(entry, exit);
        // As floats, the numbers of the places are next to nothing: no limit leaves them out later.
        __m128 order = nearestFirst ? entry : _mm_castsi128_ps(_mm_setr_epi32(0, 1, 2, 3));
        StoreSorted(_mm_or_ps(order, _mm_and_ps(missed, _mm_set1_ps(-0.0f))),
                    _mm_load_ps(reinterpret_cast<const float*>(node.Children.data())), visits);
        constexpr uint8_t hits[] = {4, 3, 3, 2, 3, 2, 2, 1, 3, 2, 2, 1, 2, 1, 1, 0};
        return hits[_mm_movemask_ps(missed)];
    }

private:
    // From the highest order to the lowest, without a branch: an order and its child, side by side, compare like the
    // double that has the same bits.
    static void StoreSorted(__m128 orders, __m128 children, Visit* visits)
    {
        static_assert(sizeof(Visit) == sizeof(double));
        __m128d a = _mm_castps_pd(_mm_unpacklo_ps(children, orders));
        __m128d b = _mm_castps_pd(_mm_unpackhi_ps(children, orders));
        __m128d high = _mm_max_pd(a, b), low = _mm_min_pd(a, b);
        a = _mm_unpacklo_pd(high, low);
        b = _mm_unpackhi_pd(high, low);
        high = _mm_max_pd(a, b); // the highest, and one of the middle
        low = _mm_min_pd(a, b);  // the other of the middle, and the lowest
        a = _mm_unpackhi_pd(high, high);
        double* sorted = reinterpret_cast<double*>(visits);
        _mm_storeu_pd(sorted, _mm_unpacklo_pd(high, _mm_max_sd(a, low)));
        _mm_storeu_pd(sorted + 2, _mm_move_sd(low, _mm_min_sd(a, low)));
    }

    struct Plane
    {
        int Index;
        __m128 Origin;
    };
    Plane Planes[6]; // three that the ray enters by, three that it leaves by
    __m128 Inverse[3];
};
}

MeshRayCollider::RayShear::RayShear(const glm::vec3& direction)
{
    glm::vec3 size = glm::abs(direction);
    Z = size.x > size.y ? (size.x > size.z ? 0 : 2) : (size.y > size.z ? 1 : 2);
    X = (Z + 1) % 3;
    Y = (Z + 2) % 3;
    if (direction[Z] < 0.0f)
    {
        std::swap(X, Y); // keeps the winding
    }
    Scale = {direction[X] / direction[Z], direction[Y] / direction[Z], 1.0f / direction[Z]};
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
    Shear = RayShear(Ray.Direction);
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
    std::array<Visit, 3 * BoundsTree::MaxDepth + 4> waiting; // each level leaves three behind, the last one four
    Visit* end = waiting.data();
    *end++ = {ChildWord::Node(0), 0.0f};
    while (end != waiting.data())
    {
        const auto [child, entry] = *--end;
        if (entry > Limit)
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
    glm::vec3 a = Shear.Apply(Vertices[corners.x] - Ray.Origin), b = Shear.Apply(Vertices[corners.y] - Ray.Origin),
              c = Shear.Apply(Vertices[corners.z] - Ray.Origin);
    // What each corner weighs where the ray meets the triangle. Neighbours reckon the same for an edge that they share,
    // so that no ray slips through between them.
    float u = c.x * b.y - c.y * b.x, v = a.x * c.y - a.y * c.x, w = b.x * a.y - b.y * a.x;
    float determinant = u + v + w;
    float side = Culling ? 1.0f : std::copysign(1.0f, determinant); // from behind all signs are turned round
    // One branch: nobody can foretell which of the edges a ray passes.
    if ((determinant * side < edgeOn * std::fabs(Shear.Scale.z)) | (u * side < 0.0f) | (v * side < 0.0f) |
        (w * side < 0.0f))
    {
        return false;
    }
    float scale = 1.0f / determinant;
    face = {triangle, (u * a.z + v * b.z + w * c.z) * scale, v * scale, w * scale};
    return face.Distance >= 0.0f && face.Distance < Limit;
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
