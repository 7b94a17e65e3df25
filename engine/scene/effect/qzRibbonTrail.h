#pragma once

#include "engine/math/Transform.h"
#include "engine/scene/animation/qzKeyTrack.h"

namespace QZ3D
{
class gfxMesh;

// How the band looks that a moving edge leaves behind, such as the streak of a swung weapon.
struct qzRibbonSettings
{
    // How it looks while the model plays one of its animations. Over ticks; without keys it is not seen.
    struct Animation
    {
        qzKeyTrack<glm::vec3> Colours; // red, green, blue
        qzKeyTrack<float> Opacities;
    };

    // In the space of the model: a point of the edge, and the direction along it.
    glm::vec3 Origin{0.0f}, Edge = AxisY;
    // How far the band reaches from that point, along the edge and against it.
    float UpperWidth = 1.0f, LowerWidth = 1.0f;

    // The band is as long as its sections together.
    float SectionLength = 0.0f;
    uint32_t SectionCount = 0;

    std::vector<Animation> Animations;
};

// A model's part that all who show the model share.
struct qzRibbonTrail : qzRibbonSettings
{
    explicit qzRibbonTrail(gfxMesh& mesh, qzRibbonSettings settings = {})
        : qzRibbonSettings(std::move(settings)), Mesh(mesh)
    {
    }

    gfxMesh& Mesh; // takes the geometry of one band after the other
};
}
