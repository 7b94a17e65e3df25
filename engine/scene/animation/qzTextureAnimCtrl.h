#pragma once

#include "engine/scene/animation/qzKeyTrack.h"
#include "engine/scene/qzModifierCtrl.h"

#include <glm/vec3.hpp>

namespace QZ3D
{
// Moves the texture of an entity: one texture unit in one pass of its material.
class qzTextureAnimCtrl final : public qzModifierCtrl
{
public:
    // x shifts along u and z along v.
    qzKeyTrack<glm::vec3> Offsets;
    size_t Pass = 0, TextureUnit = 0; // those that the material does not have: none

    qzCtrlType GetType() const override { return qzCtrlType::TextureCoordinates; }
    void SetTime(uint32_t milliseconds) override { Time = milliseconds; }
    void Update(qzEntity& entity) override;

private:
    uint32_t Time = 0;
};
}
