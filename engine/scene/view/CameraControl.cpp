/*
 * Moves the camera by reading its place relative to the target, changing that, and writing the
 * result back, so yaw and pitch are computed when needed and not stored. Changes of target or
 * distance end in PlaceCamera, which keeps the look and uses the stored Distance. Changes of angle
 * end in Turn, which keeps the present gap to the target and ignores Distance. New limits take
 * effect at once, because each setter of limits applies the present value again through the
 * clamping path.
 */
#include "engine/scene/view/CameraControl.h"

#include "engine/scene/qzCamera.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace QZ3D
{
CameraControl::CameraControl(qzCamera& camera) : Camera(camera), Target(camera.GetPosition() + camera.GetLook())
{
    // A turn by zero leaves the camera where it is, but Turn rebuilds the right and up axes from
    // AxisY, so a tilt to the side disappears.
    Turn(AxisY, 0.0f); // sets the camera upright
}

void CameraControl::SetTarget(const glm::vec3& target)
{
    // The check comes before anything is written, so a refused target leaves the old target and
    // the camera's place matching each other.
    if (IsInReach(target))
    {
        Target = target;
        PlaceCamera();
    }
}

void CameraControl::SetDistance(float distance)
{
    // The clamped value is what is kept: with limits 2 to 10, a request for 15 stores 10, and a
    // later step back starts from 10.
    Distance = DistanceLimits.Clamp(distance);
    PlaceCamera();
}

void CameraControl::SetDistanceLimits(float min, float max)
{
    DistanceLimits = {min, max};
    // Besides clamping the stored distance, this puts the camera back at that distance if its
    // owner has moved it since.
    SetDistance(Distance);
}

void CameraControl::PlaceCamera()
{
    // The look points from the camera to the target, so going back along it from the target gives
    // the camera's place.
    Camera.SetPosition(Target - Camera.GetLook() * Distance);
}

void CameraControl::RotateAroundTarget(float angle)
{
    float yaw = GetYaw();
    // Turn takes a difference, so the wanted yaw is clamped first and the present one subtracted:
    // at yaw 0.9 with a maximum of 1.0, a request for 0.5 turns by only 0.1.
    Turn(AxisY, YawLimits.Clamp(yaw + angle) - yaw);
}

void CameraControl::SetYawLimits(float min, float max)
{
    YawLimits = {min, max};
    // Adding zero still passes through the clamp, which turns a camera outside the new limits back
    // to the nearer one.
    RotateAroundTarget(0.0f);
}

void CameraControl::SetPitch(float angle)
{
    // The angle asked for is absolute, unlike that of RotateAroundTarget: from pitch 0.2, a
    // request for 0.5 turns by 0.3. The axis is the camera's own right, so the yaw stays as it is.
    Turn(Camera.GetRight(), PitchLimits.Clamp(angle) - GetPitch());
}

void CameraControl::SetPitchLimits(float min, float max)
{
    PitchLimits = {min, max};
    SetPitch(GetPitch());
}

glm::vec3 CameraControl::GetDirection() const
{
    return Normalize(Target - Camera.GetPosition());
}

// Of all the numbers for this direction the one that is nearest to the limits.
float CameraControl::GetYaw() const
{
    glm::vec3 direction = GetDirection();
    // Each limit is halved before the addition, so the sum of two large limits can't overflow.
    // With open limits the middle is 0.
    float middle = YawLimits.Min * 0.5f + YawLimits.Max * 0.5f;
    // atan2 knows the angle only up to full turns, and the remainder picks the turn within half a
    // circle of the middle. With limits 3 to 5 and an atan2 of -2, the difference of -6 becomes
    // about 0.283 and the yaw 4.283, which lies inside the limits; a clamp of -2 itself would have
    // swung the camera to 3.
    return middle + std::remainder(std::atan2(direction.x, direction.z) - middle, TwoPi);
}

float CameraControl::GetPitch() const
{
    // The sign is turned because a camera looking down has a negative y in its direction, while
    // pitch counts downwards as positive.
    return std::asin(-GetDirection().y);
}

void CameraControl::Turn(const glm::vec3& axis, float angle)
{
    // The vector to the target is rotated and the camera placed at its other end. A rotation keeps
    // the length, so the target stays fixed and the gap unchanged.
    glm::vec3 toTarget = RotateVector(MakeAxisRotation(axis, angle), Target - Camera.GetPosition());
    Camera.SetPosition(Target - toTarget);
    // Right is taken from AxisY and not from the camera's old axes, which keeps it horizontal and
    // stops small errors from adding up to a tilt over many turns. Up then follows from look and
    // right: for a look along z, right is x and up is y.
    glm::vec3 look = Normalize(toTarget), right = Normalize(glm::cross(AxisY, look));
    Camera.SetAxes(right, glm::cross(look, right), look);
}
}
