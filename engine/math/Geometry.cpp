/*
 * Implements the box, frustum, segment and ray calculations. The Frustum constructor only arranges
 * the planes for the four-at-a-time test in the header; the other functions keep no state and work
 * on their arguments alone.
 */
#include "engine/math/Geometry.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>

namespace QZ3D
{
static float Distance(const Plane& plane, const glm::vec3& point)
{
    return glm::dot(glm::vec3(plane), point) + plane.w;
}

qzBoundingBox TransformBox(const glm::mat4& matrix, const qzBoundingBox& box)
{
    // Starts as the moved origin; each axis then adds its smaller product to Min and its larger to
    // Max. A factor of -2 on the range 1 to 3 adds -6 and -2.
    qzBoundingBox moved{glm::vec3(matrix[3]), glm::vec3(matrix[3])};
    for (int axis = 0; axis < 3; ++axis)
    {
        glm::vec3 atMin = glm::vec3(matrix[axis]) * box.Min[axis];
        glm::vec3 atMax = glm::vec3(matrix[axis]) * box.Max[axis];
        moved.Min += glm::min(atMin, atMax);
        moved.Max += glm::max(atMin, atMax);
    }
    return moved;
}

Frustum::Frustum(const std::array<Plane, 6>& planes)
{
    // Six planes leave two of the eight places over; repeating the last plane there cannot change
    // a result.
    for (size_t i = 0; i < 4 * Planes.size(); ++i)
    {
        const Plane& plane = planes[std::min(i, planes.size() - 1)]; // the last one fills the rest
        FourPlanes& group = Planes[i / 4];
        for (int axis = 0; axis < 3; ++axis)
        {
            // A component of -0.5 gives 0 in Up and -0.5 in Down, so Measure picks the right
            // corner without branching.
            group.Up[size_t(axis)][i % 4] = std::max(plane[axis], 0.0f);
            group.Down[size_t(axis)][i % 4] = std::min(plane[axis], 0.0f);
        }
        group.Distance[i % 4] = plane.w;
    }
}

// Looks for an axis that separates the two: those of the box, then their cross products with the segment.
bool SegmentIntersectsBox(const qzBoundingBox& box, const glm::vec3& a, const glm::vec3& b)
{
    glm::vec3 centre = (box.Min + box.Max) * 0.5f;
    glm::vec3 extent = box.Max - centre;
    glm::vec3 half = (b - a) * 0.5f;
    glm::vec3 reach = glm::abs(half);
    glm::vec3 between = a + half - centre;
    // The comparison is strict, so that touching is no separation.
    if (glm::any(glm::greaterThan(glm::abs(between), extent + reach)))
    {
        return false;
    }
    glm::vec3 across(extent.y * reach.z + extent.z * reach.y, extent.x * reach.z + extent.z * reach.x,
                     extent.x * reach.y + extent.y * reach.x);
    return !glm::any(glm::greaterThan(glm::abs(glm::cross(between, half)), across));
}

std::optional<glm::vec3> RayIntersectsPlane(const qzRay& ray, const Plane& plane)
{
    float approach = glm::dot(glm::vec3(plane), ray.Direction);
    // Parallel to the plane, even within it; this also avoids dividing by 0.
    if (approach == 0.0f)
    {
        return {};
    }
    // Counted in lengths of Direction, which therefore need not be 1. From height 10 with
    // direction (0, -2, 0), the plane y = 0 is met at time 5.
    float time = -Distance(plane, ray.Origin) / approach;
    if (time < 0.0f)
    {
        return {};
    }
    return ray.Origin + ray.Direction * time;
}
}
