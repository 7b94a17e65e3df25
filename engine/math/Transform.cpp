/*
 * Builds, applies, splits and blends transformations under the row-vector convention of the
 * header. ComposeMatrix and DecomposeMatrix convert between a matrix and its scale, rotation and
 * translation; the interpolations work on those parts, because blending matrices directly would
 * distort the rotation. InterpolateAlongArc takes scale and rotation from Interpolate and replaces
 * only the translation.
 */
#include "engine/math/Transform.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

namespace QZ3D
{
glm::vec3 TransformCoord(const glm::vec3& point, const glm::mat4& matrix)
{
    glm::vec4 moved = matrix * glm::vec4(point, 1.0f);
    return glm::vec3(moved) / moved.w;
}

glm::vec3 Normalize(const glm::vec3& vector)
{
    float length = glm::length(vector);
    return length > 0.0f ? vector / length : vector;
}

glm::vec3 RotateVector(const glm::quat& rotation, const glm::vec3& vector)
{
    return rotation * vector;
}

glm::quat MakeAxisRotation(const glm::vec3& axis, float angle)
{
    return glm::angleAxis(angle, Normalize(axis));
}

glm::quat MakeYawPitchRoll(float yaw, float pitch, float roll)
{
    glm::quat rolled = glm::angleAxis(roll, AxisZ);
    glm::quat pitched = Multiply(rolled, glm::angleAxis(pitch, AxisX));
    return Multiply(pitched, glm::angleAxis(yaw, AxisY));
}

glm::mat4 BuildViewMatrix(const glm::vec3& position, const glm::vec3& right, const glm::vec3& up, const glm::vec3& look)
{
    // The inverse of an orthonormal rotation is its transpose, so the axes stand in columns; the
    // last row brings the camera's position to the origin.
    return {
        {right.x, up.x, look.x, 0.0f},
        {right.y, up.y, look.y, 0.0f},
        {right.z, up.z, look.z, 0.0f},
        {-glm::dot(right, position), -glm::dot(up, position), -glm::dot(look, position), 1.0f},
    };
}

glm::mat4 ComposeMatrix(const MatrixParts& parts)
{
    glm::mat4 matrix = glm::mat4_cast(parts.Rotation);
    for (int axis = 0; axis < 3; ++axis)
    {
        // Scaling whole rows makes the scale act before the rotation.
        matrix[axis] *= parts.Scale[axis];
    }
    matrix[3] = glm::vec4(parts.Translation, 1.0f);
    return matrix;
}

std::optional<MatrixParts> DecomposeMatrix(const glm::mat4& matrix)
{
    glm::mat3 axes(matrix);
    MatrixParts parts;
    for (int axis = 0; axis < 3; ++axis)
    {
        parts.Scale[axis] = glm::length(axes[axis]);
    }
    // A quaternion cannot hold a mirroring, so it must go into the scale before the axes are
    // divided. Scale (1, 1, -1) comes back as (-1, 1, 1) with half a turn about y.
    if (glm::determinant(axes) < 0.0f)
    {
        parts.Scale.x = -parts.Scale.x;
    }
    for (int axis = 0; axis < 3; ++axis)
    {
        // An axis of length 0 has lost its direction, and dividing by it would give NaN.
        if (parts.Scale[axis] == 0.0f)
        {
            return {};
        }
        axes[axis] /= parts.Scale[axis];
    }
    parts.Rotation = glm::quat_cast(axes);
    parts.Translation = glm::vec3(matrix[3]);
    return parts;
}

MatrixParts DecomposeMatrix(const glm::mat4& matrix, const glm::quat& rotationWhenFlat)
{
    if (std::optional<MatrixParts> parts = DecomposeMatrix(matrix))
    {
        return *parts;
    }
    // The lengths survive flattening, but carry no sign, so a mirroring is not recovered here.
    glm::vec3 scale(glm::length(matrix[0]), glm::length(matrix[1]), glm::length(matrix[2]));
    return {scale, rotationWhenFlat, glm::vec3(matrix[3])};
}

MatrixParts Interpolate(const MatrixParts& first, const MatrixParts& second, float factor)
{
    return {glm::mix(first.Scale, second.Scale, factor), glm::slerp(first.Rotation, second.Rotation, factor),
            glm::mix(first.Translation, second.Translation, factor)};
}

MatrixParts InterpolateAlongArc(const MatrixParts& first, const MatrixParts& second, float factor)
{
    MatrixParts between = Interpolate(first, second, factor);
    // The rotation that leads from the first to the second: undo one, then apply the other.
    glm::quat turn = Multiply(glm::conjugate(first.Rotation), second.Rotation);
    // Both signs mean the same rotation; w of at least 0 selects the turn of at most 180 degrees,
    // as slerp does.
    turn = turn.w < 0.0f ? -turn : turn;
    const glm::vec3 imaginary(turn.x, turn.y, turn.z);
    const float sine = glm::length(imaginary); // of half the angle
    constexpr float straight = 0.001f;
    // Below about 0.11 degrees of turn the centre moves far away and the division grows inexact,
    // so the straight way stays.
    if (!(sine > straight))
    {
        return between;
    }
    // Everything turns around one axis, and moves along it.
    const glm::vec3 axis = imaginary / sine, way = second.Translation - first.Translation;
    const glm::vec3 along = axis * glm::dot(axis, way), across = way - along;
    // Half the chord, plus a perpendicular scaled by the cotangent of half the angle. For a
    // quarter turn about y and a way of (2, 0, 0) this is (1, 0, -1).
    const glm::vec3 toCentre = 0.5f * (across + glm::cross(axis, across) * (turn.w / sine));
    const glm::quat turned = glm::angleAxis(2.0f * std::atan2(sine, turn.w) * factor, axis);
    // At factor 0 the centre terms cancel and leave the first translation; at 1 they add up to
    // `across` and give the second. In the example above, factor 0.5 yields about (1, 0, 0.41),
    // beside the chord.
    between.Translation = first.Translation + along * factor + toCentre - turned * toCentre;
    return between;
}
}
