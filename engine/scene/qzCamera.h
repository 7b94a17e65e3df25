#pragma once

#include "engine/math/Geometry.h"
#include "engine/math/Transform.h"

namespace QZ3D
{
// The viewer of a scene. Matrices are worked out when they are asked for: ask anew before each use. The owner gives
// field of view, distances and aspect before the first use of the projection.
class qzCamera
{
public:
    const glm::vec3& GetPosition() const { return Position; }
    const glm::vec3& GetRight() const { return Right; }
    const glm::vec3& GetUp() const { return Up; }
    const glm::vec3& GetLook() const { return Look; }
    float GetFov() const { return Fov; }
    float GetNear() const { return Near; }
    float GetFar() const { return Far; }
    float GetAspect() const { return Aspect; }

    void SetPosition(const glm::vec3& position);
    // Made to length 1. The caller keeps the three at right angles.
    void SetAxes(const glm::vec3& right, const glm::vec3& up, const glm::vec3& look);
    void SetFov(float radians); // from top to bottom
    void SetNear(float distance);
    void SetFar(float distance);
    void SetAspect(float widthByHeight);

    // Right, up and look in the space that the matrix places in the world.
    glm::mat3 GetAxesIn(const glm::mat4& world) const;

    const glm::mat4& GetViewMatrix() const;
    const glm::mat4& GetProjectionMatrix() const;
    const glm::mat4& GetViewProjMatrix() const;
    // The same as shaders take it, with rows for column vectors.
    const glm::mat4& GetViewProjRows() const;
    const Frustum& GetFrustum() const;

    // The size in the world, at the near side of that box, that comes to less than a pixel.
    float GetUnseenSize(const qzBoundingBox& box) const;

    // Through a pixel of a viewport of that size. The direction reaches one unit deep into the view.
    qzRay GetPickRay(float width, float height, float x, float y) const;

private:
    void ViewChanged();
    void ProjectionChanged();
    void Combine() const;

    glm::vec3 Position{0.0f};
    glm::vec3 Right = AxisX, Up = AxisY, Look = AxisZ;
    float Fov = 0.0f, Near = 0.0f, Far = 0.0f, Aspect = 0.0f;

    mutable bool ViewValid = false, ProjectionValid = false, ViewProjValid = false;
    mutable glm::mat4 View = IdentityMatrix, Projection = IdentityMatrix, ViewProj = IdentityMatrix,
                      ViewProjRows = IdentityMatrix;
    mutable Frustum Sides;
};
}
