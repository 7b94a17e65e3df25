/*
 * Describes solids by distance: a Shape tells roughly how far a point is from its surface,
 * negative inside, and Measure melts the shapes of a Sculpt together in the order of their adding.
 * A Spot narrows the pieces down with MoveTo before GetTone asks Measure for the nearest one.
 * Paint then has the last word on the tone.
 */
#include "practice/art/people/Sculpt.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

float Shape::GetDistance(const glm::vec3& point) const
{
    // Multiplying from the left uses the transposed Axes, which undoes the rotation. A limb needs
    // none, as Way already gives its direction.
    const glm::vec3 p = What == Limb ? point - Middle : (point - Middle) * Axes; // in its own axes
    switch (What)
    {
    case Ball:
    {
        // outside is 1 on the surface, and dividing by the slope turns the excess into a length.
        // For radius 0.2 and a point 0.3 away: 1.5 * 0.5 / 7.5 = 0.1. At the centre the slope is
        // 0, hence the smallest radius there.
        float outside = glm::length(p / Size), slope = glm::length(p / (Size * Size));
        return slope < 1e-4f ? -std::min({Size.x, Size.y, Size.z}) : outside * (outside - 1) / slope;
    }
    case Limb:
    {
        glm::vec3 q = p / Size, way = Way / Size;
        // The lower bound on the divisor lets a limb with equal ends work as a ball.
        float share = std::clamp(glm::dot(q, way) / std::max(glm::dot(way, way), 1e-6f), 0.0f, 1.0f);
        return (glm::length(q - way * share) - glm::mix(Radius, EndRadius, share)) * std::min({Size.x, Size.y, Size.z});
    }
    case Box:
    {
        // The box is shrunk by Radius and grown again, so Size includes the rounding. With a half
        // width of 0.1 and a rounding of 0.02, x = 0.15 gives 0.07 - 0.02 = 0.05.
        glm::vec3 q = glm::abs(p) - Size + Radius;
        return glm::length(glm::max(q, 0.0f)) + std::min(std::max({q.x, q.y, q.z}), 0.0f) - Radius;
    }
    default:
    {
        float narrow = std::min(Size.x, Size.z);
        // A drum is a rounded rectangle in two measures, across and along y; the oval is scaled by
        // its narrower half width.
        glm::vec2 q((std::hypot(p.x / Size.x, p.z / Size.z) - 1) * narrow + Radius, std::abs(p.y) - Size.y + Radius);
        return glm::length(glm::max(q, 0.0f)) + std::min(std::max(q.x, q.y), 0.0f) - Radius;
    }
    }
}

float Shape::GetReach() const
{
    // Radius of a ball round the whole shape. For a limb it is centred halfway along Way, not on
    // Middle, which is its start.
    return What == Limb ? glm::length(Way) / 2 + std::max(Radius, EndRadius) * std::max({Size.x, Size.y, Size.z})
                        : glm::length(Size);
}

namespace
{
glm::mat3 MakeAxes(const glm::vec3& degrees)
{
    return glm::mat3_cast(glm::quat(glm::radians(degrees)));
}
}

Shape MakeBall(const glm::vec3& middle, const glm::vec3& radii, const glm::vec3& degrees)
{
    return {Shape::Ball, middle, radii, MakeAxes(degrees)};
}

Shape MakeLimb(const glm::vec3& start, const glm::vec3& end, float radius, float endRadius, const glm::vec3& flat)
{
    return {Shape::Limb, start, flat, glm::mat3(1), end - start, radius, endRadius};
}

Shape MakeBox(const glm::vec3& middle, const glm::vec3& half, float round, const glm::vec3& degrees)
{
    return {Shape::Box, middle, half, MakeAxes(degrees), {}, round};
}

Shape MakeDrum(const glm::vec3& middle, const glm::vec3& half, float round, const glm::vec3& degrees)
{
    return {Shape::Drum, middle, half, MakeAxes(degrees), {}, round};
}

void Sculpt::AddPair(const Shape& shape, const Tone& tone, float melt)
{
    Add(shape, tone, melt);
    Shape other = shape;
    const glm::vec3 mirror(-1, 1, 1);
    other.Middle *= mirror;
    other.Way *= mirror;
    for (int axis = 0; axis < 3 && shape.What != Shape::Limb; ++axis)
    {
        other.Axes[axis] *= mirror; // the shapes are symmetric, so a mirrored frame will do
    }
    Add(other, tone, melt);
}

float Sculpt::Measure(std::span<const Piece> pieces, const glm::vec3& point, const Piece** nearest) const
{
    // Starts far outside everything. A hollow piece before the first solid one is therefore
    // skipped: hollows cut only what was added earlier.
    float distance = 1e3f, closest = 1e3f;
    for (const Piece& piece : pieces)
    {
        // Most are too far away to matter.
        glm::vec3 way = point - piece.Centre;
        // A solid counts only if it may come nearer than distance, a hollow only if it may reach
        // the solid so far, hence the sign. The test for far < 0 is needed because squaring would
        // lose it.
        float far = piece.Reach + (piece.Hollow ? -distance : distance);
        if (far < 0 || glm::dot(way, way) > far * far)
        {
            continue;
        }
        float own = piece.Form.GetDistance(point);
        if (piece.Hollow)
        {
            float share = std::max(piece.Melt - std::abs(distance + own), 0.0f) / piece.Melt;
            distance = std::max(distance, -own) + share * share * piece.Melt * 0.25f;
            continue;
        }
        // Hollow pieces never get here, so a cut surface shows the tone of the nearest solid.
        if (own < closest)
        {
            closest = own;
            if (nearest)
            {
                *nearest = &piece;
            }
        }
        // Melting adds most where both distances are equal: with Melt at 0.08 and both at 0.05,
        // the result is 0.05 - 0.02 = 0.03. From a difference of Melt on it adds nothing. Melt
        // divides, so it must be above 0.
        float share = std::max(piece.Melt - std::abs(distance - own), 0.0f) / piece.Melt;
        distance = std::min(distance, own) - share * share * piece.Melt * 0.25f;
    }
    // Relief is only worked out close to the surface, and not when the caller wants the nearest
    // piece.
    return Relief && !nearest && distance < 0.12f ? distance - Relief(point) : distance;
}

void Sculpt::Spot::MoveTo(const glm::vec3& point)
{
    Near.clear();
    for (const Piece& piece : Whole.Pieces)
    {
        const glm::vec3 way = point - piece.Centre;
        const float far = piece.Reach + 2 * Reach;
        if (glm::dot(way, way) < far * far)
        {
            // Keeps the order of Pieces, on which melting and cutting depend.
            Near.push_back(piece);
        }
    }
}

Tone Sculpt::Spot::GetTone(const glm::vec3& point, const glm::vec3& normal) const
{
    const Piece* piece = nullptr;
    Whole.Measure(Near, point, &piece);
    Tone tone = piece ? piece->Surface : Tone();
    if (Whole.Paint)
    {
        Whole.Paint(point, normal, tone);
    }
    return tone;
}
