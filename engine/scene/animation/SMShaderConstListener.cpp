#include "engine/scene/animation/SMShaderConstListener.h"

#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/node/qzNode.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzEntity.h"

#include <algorithm>
#include <glm/matrix.hpp>

namespace QZ3D
{
std::span<const qzBoneMatrix> GetShaderBones(const qzEntity& entity)
{
    static constexpr qzBoneMatrix atRest;
    std::span<const qzBoneMatrix> bones = entity.Pose ? entity.Pose->GetBones() : std::span(&atRest, 1);
    return bones.first(std::min(bones.size(), MaxBones));
}

std::span<const glm::vec4> SMShaderConstListener::SetData(const gfxPass& pass)
{
    struct Registers
    {
        glm::mat4 World, ViewProj;
        std::array<glm::vec4, 2> Texture;
        glm::vec4 Eye, Colour;
        std::array<qzBoneMatrix, MaxBones> Bones;
    };
    static Registers registers; // one for all: a draw follows at once

    qzNode* node = Entity.GetAttachedNode();
    registers.World = glm::transpose(node ? node->GetWorldMatrix() : IdentityMatrix);
    registers.ViewProj = glm::transpose(Camera.GetViewProjMatrix());
    glm::mat4 texture = glm::transpose(pass.TextureUnits.empty() ? IdentityMatrix : pass.TextureUnits.front().Matrix);
    registers.Texture = {texture[0], texture[1]};
    registers.Eye = glm::vec4(Camera.GetPosition(), FogValue ? *FogValue : 0.0f);
    registers.Colour = Colour;
    std::span<const qzBoneMatrix> bones = GetShaderBones(Entity);
    std::copy(bones.begin(), bones.end(), registers.Bones.begin());
    return {reinterpret_cast<const glm::vec4*>(&registers),
            (offsetof(Registers, Bones) + bones.size_bytes()) / sizeof(glm::vec4)};
}
}
