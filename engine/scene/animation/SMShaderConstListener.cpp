/*
 * Fills the vertex registers for one entity: twelve fixed ones first, then its bones.
 */
#include "engine/scene/animation/SMShaderConstListener.h"

#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/node/qzNode.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzEntity.h"

#include <algorithm>
#include <cstring>

namespace QZ3D
{
size_t WriteBones(const qzEntity& entity, std::span<glm::vec4> registers)
{
    static constexpr qzBoneMatrix atRest;
    std::span<const qzBoneMatrix> bones = entity.Pose ? entity.Pose->GetBones() : std::span(&atRest, 1);
    // The smaller side sets the count: two bones are 96 bytes, so with room for them six registers
    // are written.
    const size_t bytes = std::min(bones.size_bytes(), registers.size_bytes());
    std::memcpy(registers.data(), bones.data(), bytes);
    return bytes / sizeof(glm::vec4);
}

size_t SMShaderConstListener::SetData(const qzEntity& entity, const gfxPass& pass, std::span<glm::vec4> registers) const
{
    if (registers.size() < FirstBone)
    {
        return 0;
    }
    qzNode* node = entity.GetAttachedNode();
    WriteRows(node ? node->GetWorldMatrix() : IdentityMatrix, &registers[0]);
    // Copied as it is, since the camera gives rows already; the other matrices are transposed by
    // WriteRows.
    std::memcpy(&registers[4], &Camera.GetViewProjRows(), sizeof(glm::mat4));
    // Only two rows, as the eye and the fog value follow in register 10.
    WriteRows(pass.TextureUnits.empty() ? IdentityMatrix : pass.TextureUnits.front().Matrix, &registers[8], 2);
    registers[10] = glm::vec4(Camera.GetPosition(), FogValue ? *FogValue : 0.0f);
    registers[11] = entity.Colour;
    return FirstBone + WriteBones(entity, registers.subspan(FirstBone));
}
}
