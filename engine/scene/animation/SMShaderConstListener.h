#pragma once

#include "engine/scene/animation/qzSkeleton.h"
#include "engine/scene/qzShaderConstSetDataListener.h"

namespace QZ3D
{
class qzCamera;
class qzEntity;

// Not more than MaxBones. An entity without a skeleton has one bone that stays at rest.
std::span<const qzBoneMatrix> GetShaderBones(const qzEntity& entity);

// The constant "mData" of the shader for skinned meshes. Matrices stand in it as rows for column vectors:
//   0 to 3  world          8, 9  texture coordinates      11  colour
//   4 to 7  world to view  10    eye, and the fog value   12  on: three for each bone
class SMShaderConstListener final : public qzShaderConstSetDataListener
{
public:
    // The entity that it belongs to.
    SMShaderConstListener(const qzEntity& entity, const qzCamera& camera) : Entity(entity), Camera(camera) {}

    const float* FogValue = nullptr; // null for 0
    glm::vec4 Colour{1.0f};

    std::span<const glm::vec4> SetData(const gfxPass& pass) override;

private:
    const qzEntity& Entity;
    const qzCamera& Camera;
};
}
