#pragma once

#include "platform/d3d9/D3d9Types.h"

#include <glm/vec3.hpp>

namespace QZ3D
{
enum class gfxLightType : uint32_t
{
    Point,
    Directional,
    Spot
};

struct gfxLight
{
    gfxLightType Type = gfxLightType::Point;
    D3DCOLOR Diffuse = 0xFFFFFFFF;
    D3DCOLOR Specular = 0;
    glm::vec3 Position{0.0f};
    glm::vec3 Direction{0.0f, 0.0f, 1.0f};
    float Range = 0.0f;
    // Brightness at a distance d: 1 / (constant + linear × d + quadratic × d²).
    float ConstantAttenuation = 1.0f, LinearAttenuation = 0.0f, QuadraticAttenuation = 0.0f;
    // Of a spot; whole angles in radians.
    float InnerCone = 0.0f, OuterCone = 0.0f, Falloff = 1.0f;

    bool operator==(const gfxLight&) const = default;
};
}
