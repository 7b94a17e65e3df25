#pragma once

#include "engine/scene/qzShaderConstSetDataListener.h"

namespace QZ3D
{
class qzCamera;

// Three registers for each bone, as far as there is room; gives how many were written. An entity without a skeleton has
// one bone that stays at rest.
size_t WriteBones(const qzEntity& entity, std::span<glm::vec4> registers);

// The constant "mData" of the shader for skinned meshes. Matrices stand in it as rows for column vectors:
//   0 to 3  world          8, 9  texture coordinates      11  colour of the entity
//   4 to 7  world to view  10    eye, and the fog value   12  on: three for each bone
class SMShaderConstListener final : public qzShaderConstSetDataListener
{
public:
    static constexpr size_t FirstBone = 12;

    // Both outlive it. Without a fog value it is 0.
    explicit SMShaderConstListener(const qzCamera& camera, const float* fogValue = nullptr)
        : Camera(camera), FogValue(fogValue)
    {
    }

    size_t SetData(const qzEntity& entity, const gfxPass& pass, std::span<glm::vec4> registers) const override;

private:
    const qzCamera& Camera;
    const float* FogValue;
};
}
