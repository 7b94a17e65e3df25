#pragma once

#include <cfloat>
#include <glm/ext/quaternion_float.hpp>
#include <glm/vec3.hpp>

namespace QZ3D
{
class qzCamera;

// Turns a camera around a target that it looks at. Angles are in radians. What lies outside of new limits moves into
// them; at first there are none.
class CameraControl
{
public:
    // The camera outlives it. It keeps its place and its direction: the target is one unit before it.
    explicit CameraControl(qzCamera& camera);

    const glm::vec3& GetTarget() const { return Target; }
    float GetDistance() const { return Distance; }

    // These place the camera at its distance before the target, in the direction in which it looks. A target that no
    // place in the world can be changes nothing.
    void SetTarget(const glm::vec3& target);
    void SetDistance(float distance);
    void SetDistanceLimits(float min, float max);

    // These leave the camera as far from the target as it is, wherever its owner has put it.
    void RotateAroundTarget(float angle);    // from z towards x
    void SetYawLimits(float min, float max); // 0 looks along z
    void SetPitch(float angle);              // downwards
    void SetPitchLimits(float min, float max);

private:
    struct Limits
    {
        float Min = -FLT_MAX, Max = FLT_MAX;
        float Clamp(float value) const { return value > Max ? Max : value < Min ? Min : value; }
    };

    glm::vec3 GetDirection() const;
    float GetYaw() const;
    float GetPitch() const;
    void PlaceCamera();
    void Turn(const glm::vec3& axis, float angle);

    qzCamera& Camera;
    glm::vec3 Target;
    float Distance = 1.0f;
    Limits DistanceLimits, YawLimits, PitchLimits;
};
}
