#pragma once

#include <array>
#include <cmath>
#include <cstdint>
#include <glm/common.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <optional>

namespace QZ3D
{
// Whole pixels; right and bottom lie outside.
struct Rect
{
    int32_t Left = 0, Top = 0, Right = 0, Bottom = 0;
    bool operator==(const Rect&) const = default;
};

// With its faces along the axes.
struct qzBoundingBox
{
    glm::vec3 Min{0.0f}, Max{0.0f};
    bool operator==(const qzBoundingBox&) const = default;

    void Include(const glm::vec3& point)
    {
        Min = glm::min(Min, point);
        Max = glm::max(Max, point);
    }

    void Include(const qzBoundingBox& other)
    {
        Min = glm::min(Min, other.Min);
        Max = glm::max(Max, other.Max);
    }
};

// Files and servers may send what is no number or beyond all measure; calculations with it would spread.
inline bool IsInReach(float distance)
{
    constexpr float farthest = 1e6f;
    return std::fabs(distance) <= farthest;
}
inline bool IsInReach(const glm::vec3& point)
{
    return IsInReach(point.x) && IsInReach(point.y) && IsInReach(point.z);
}

// The direction need not have length 1.
struct qzRay
{
    glm::vec3 Origin{0.0f}, Direction{0.0f};
};

// (a, b, c, d): points with ax + by + cz + d > 0 lie on its positive side.
using Plane = glm::vec4;

enum class FrustumTest
{
    Outside,
    Intersecting,
    Inside
};

// The six planes around a view, with normals that point out of it. Four are tested at once.
class Frustum
{
public:
    Frustum() = default;
    explicit Frustum(const std::array<Plane, 6>& planes);

    // A box near a corner of the view may count as intersecting although it lies outside, and one that is nowhere (NaN)
    // is outside.
    FrustumTest Test(const qzBoundingBox& box) const
    {
        if (!AreAllReached(box.Min, box.Max))
        {
            return FrustumTest::Outside;
        }
        return AreAllReached(box.Max, box.Min) ? FrustumTest::Inside : FrustumTest::Intersecting;
    }

private:
    using Row [[gnu::vector_size(16)]] = float;
    struct FourPlanes
    {
        // Each component of a normal stands in the one that it belongs to by its sign; the other has 0 there.
        std::array<Row, 3> Up, Down;
        Row Distance;

        // Of the corner that is `low` where a normal points up and `high` where it points down.
        Row Measure(const glm::vec3& low, const glm::vec3& high) const
        {
            return Up[0] * low.x + Down[0] * high.x + Up[1] * low.y + Down[1] * high.y + Up[2] * low.z +
                   Down[2] * high.z + Distance;
        }
    };

    bool AreAllReached(const glm::vec3& low, const glm::vec3& high) const
    {
        using Halves [[gnu::vector_size(16)]] = int64_t;
        auto reached = Halves((Planes[0].Measure(low, high) <= 0.0f) & (Planes[1].Measure(low, high) <= 0.0f));
        return (reached[0] & reached[1]) == -1;
    }

    std::array<FourPlanes, 2> Planes{};
};

// The smallest box around the transformed one.
qzBoundingBox TransformBox(const glm::mat4& matrix, const qzBoundingBox& box);

// Touching counts.
bool SegmentIntersectsBox(const qzBoundingBox& box, const glm::vec3& a, const glm::vec3& b);

// Where the ray meets the plane; nothing when it runs along the plane or away from it.
std::optional<glm::vec3> RayIntersectsPlane(const qzRay& ray, const Plane& plane);
}
