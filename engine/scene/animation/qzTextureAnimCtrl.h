#pragma once

#include "engine/scene/animation/qzKeyTrack.h"
#include "engine/scene/qzModifierCtrl.h"

#include <glm/vec3.hpp>

namespace QZ3D
{
// Moves the texture of an entity: a texture unit of the first pass of its material.
class qzTextureAnimCtrl final : public qzModifierCtrl
{
public:
    // x shifts along u and z along v.
    qzKeyTrack<glm::vec3> Offsets;
    size_t TextureUnit = 0; // one that the pass does not have: none

    qzCtrlType GetType() const override { return qzCtrlType::TextureCoordinates; }
    void SetTime(uint32_t milliseconds) override { Time = milliseconds; }
    void Update(qzEntity& entity) override;

private:
    uint32_t Time = 0;
};
}
