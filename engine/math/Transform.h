#pragma once

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/ext/quaternion_float.hpp>
#include <glm/ext/quaternion_trigonometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>
#include <optional>

// Left-handed space: x to the right, y up, z into the screen. Vectors are rows and stand on the left of a matrix, whose
// rows are m[0] to m[3]; m[3] is the translation. These are the same sixteen floats as GLM's columns, so GLM's inverse,
// transpose, mat4_cast, slerp, perspectiveLH_ZO, orthoLH_ZO and lookAtLH fit as they are. Only the order of a product
// turns round: write Multiply and TransformCoord, never an asterisk.
namespace QZ3D
{
constexpr glm::mat4 IdentityMatrix(1.0f);
constexpr glm::quat IdentityRotation(1.0f, 0.0f, 0.0f, 0.0f); // GLM takes w first

constexpr glm::vec3 AxisX(1.0f, 0.0f, 0.0f);
constexpr glm::vec3 AxisY(0.0f, 1.0f, 0.0f); // up
constexpr glm::vec3 AxisZ(0.0f, 0.0f, 1.0f);

constexpr float TwoPi = 6.2831855f;
constexpr float HalfPi = 1.5707964f;
constexpr float QuarterPi = 0.7853982f;

// Applies `first`, then `second`.
inline glm::mat4 Multiply(const glm::mat4& first, const glm::mat4& second)
{
    return second * first;
}
inline glm::quat Multiply(const glm::quat& first, const glm::quat& second)
{
    return second * first;
}

// The point after the transformation, divided by its fourth component.
glm::vec3 TransformCoord(const glm::vec3& point, const glm::mat4& matrix);

// A vector of length 0 stays as it is.
glm::vec3 Normalize(const glm::vec3& vector);

// The rotation must have length 1.
glm::vec3 RotateVector(const glm::quat& rotation, const glm::vec3& vector);

glm::quat MakeAxisRotation(const glm::vec3& axis, float angle);
// Turns about z by roll, then about x by pitch, then about y by yaw.
glm::quat MakeYawPitchRoll(float yaw, float pitch, float roll);

// From the world to a camera with these axes, which must be orthonormal.
glm::mat4 BuildViewMatrix(const glm::vec3& position, const glm::vec3& right, const glm::vec3& up,
                          const glm::vec3& look);

// Scale, then rotation, then translation.
struct MatrixParts
{
    glm::vec3 Scale{1.0f};
    glm::quat Rotation = IdentityRotation;
    glm::vec3 Translation{0.0f};
};
glm::mat4 ComposeMatrix(const MatrixParts& parts);
// Nothing when the matrix flattens space. A mirrored one has a negative scale along x.
std::optional<MatrixParts> DecomposeMatrix(const glm::mat4& matrix);
// One that flattens space counts as turned by this.
MatrixParts DecomposeMatrix(const glm::mat4& matrix, const glm::quat& rotationWhenFlat);
// Factor 0 is the first, 1 the second; the rotation goes the short way.
MatrixParts Interpolate(const MatrixParts& first, const MatrixParts& second, float factor);
// The same for something that turns as it goes: its way is an arc.
MatrixParts InterpolateAlongArc(const MatrixParts& first, const MatrixParts& second, float factor);
}

// Squared and without the height, as ranges in the game are measured.
inline float GetDistanceSqXZ(const glm::vec3& a, const glm::vec3& b)
{
    return (a.x - b.x) * (a.x - b.x) + (a.z - b.z) * (a.z - b.z);
}
