/*
 * Keeps a camera's matrices and works them out only when asked. The setters mark either the view
 * or the projection as out of date, and with it the combined matrix, its rows and the frustum,
 * which Combine renews together. Moving the camera thus leaves the projection as it is.
 */
#include "engine/scene/qzCamera.h"

#include <glm/geometric.hpp>

namespace QZ3D
{
void qzCamera::ViewChanged()
{
    ViewValid = ViewProjValid = false;
}

void qzCamera::ProjectionChanged()
{
    ProjectionValid = ViewProjValid = false;
}

void qzCamera::SetPosition(const glm::vec3& position)
{
    Position = position;
    ViewChanged();
}

void qzCamera::SetAxes(const glm::vec3& right, const glm::vec3& up, const glm::vec3& look)
{
    Right = Normalize(right);
    Up = Normalize(up);
    Look = Normalize(look);
    ViewChanged();
}

void qzCamera::SetFov(float radians)
{
    Fov = radians;
    ProjectionChanged();
}

void qzCamera::SetNear(float distance)
{
    Near = distance;
    ProjectionChanged();
}

void qzCamera::SetFar(float distance)
{
    Far = distance;
    ProjectionChanged();
}

void qzCamera::SetAspect(float widthByHeight)
{
    Aspect = widthByHeight;
    ProjectionChanged();
}

glm::mat3 qzCamera::GetAxesIn(const glm::mat4& world) const
{
    glm::mat3 seen(Multiply(world, GetViewMatrix()));
    for (int axis = 0; axis < 3; ++axis)
    {
        // Scale has to go first: only for a pure rotation is the transpose also the inverse, which
        // turns the world's axes seen by the camera into the camera's axes seen in that world.
        seen[axis] = Normalize(seen[axis]);
    }
    return glm::transpose(seen);
}

const glm::mat4& qzCamera::GetViewMatrix() const
{
    if (!ViewValid)
    {
        View = BuildViewMatrix(Position, Right, Up, Look);
        ViewValid = true;
    }
    return View;
}

const glm::mat4& qzCamera::GetProjectionMatrix() const
{
    if (!ProjectionValid)
    {
        Projection = glm::perspectiveLH_ZO(Fov, Aspect, Near, Far);
        ProjectionValid = true;
    }
    return Projection;
}

void qzCamera::Combine() const
{
    if (ViewProjValid)
    {
        return;
    }
    ViewProj = Multiply(GetViewMatrix(), GetProjectionMatrix());
    // Once transposed, each column holds the factors of one clip coordinate and can be used as a
    // plane.
    ViewProjRows = glm::transpose(ViewProj);
    const Plane &x = ViewProjRows[0], &y = ViewProjRows[1], &z = ViewProjRows[2], &w = ViewProjRows[3];
    // The planes point outward: x - w is above zero past the right side, as x = 3 with w = 2 gives
    // 1.
    Sides = Frustum({-(w + x), x - w, y - w, -(w + y), -(w + z), z - w});
    ViewProjValid = true;
}

const glm::mat4& qzCamera::GetViewProjMatrix() const
{
    Combine();
    return ViewProj;
}

const glm::mat4& qzCamera::GetViewProjRows() const
{
    Combine();
    return ViewProjRows;
}

const Frustum& qzCamera::GetFrustum() const
{
    Combine();
    return Sides;
}

float qzCamera::GetUnseenSize(const qzBoundingBox& box) const
{
    constexpr float share = 0.0008f; // of the picture's height
    // The nearest point of the box counts, so from inside it the distance and the size are 0.
    const float distance = glm::distance(Position, glm::clamp(Position, box.Min, box.Max));
    // At a distance d the picture is 2 * d / [1][1] high. With a factor of 1 and a distance of 100
    // that is 200, and the size 0.16.
    return share * 2 * distance / GetProjectionMatrix()[1][1];
}

qzRay qzCamera::GetPickRay(float width, float height, float x, float y) const
{
    const glm::mat4& projection = GetProjectionMatrix();
    float right = (2.0f * x / width - 1.0f) / projection[0][0];
    // The sign is turned because y runs downward on the screen. The middle of the picture gives 0
    // for both, and so Look itself; elsewhere the direction is longer than one.
    float up = (1.0f - 2.0f * y / height) / projection[1][1];
    return {Position, right * Right + up * Up + Look};
}
}
