#pragma once

#include "engine/scene/animation/qzBoneMatrix.h"
#include "engine/scene/qzShaderConstSetDataListener.h"

#include <span>

namespace QZ3D
{
class qzCamera;
class qzNode;
class qzSkinnedMeshCtrl;

// The registers of a vertex shader hold no more.
constexpr size_t MaxBones = 81;

// Writes the bones from the first of these registers on, three for each; stops at the last that fits. Returns how many
// registers it has written.
size_t WriteBones(std::span<const qzBoneMatrix> bones, std::span<glm::vec4> registers);

// The constant "mData" of the shader for skinned meshes. Matrices stand in it as rows for column vectors:
//   0 to 3  world          8, 9  texture coordinates      11  colour
//   4 to 7  world to view  10    eye, and the fog value   12  on: three for each bone
// Registers without a source keep what the entity before had there.
class SMShaderConstListener final : public qzShaderConstSetDataListener
{
public:
    // Without a controller there is one bone that stays at rest.
    SMShaderConstListener(qzNode& node, const qzCamera& camera, const qzSkinnedMeshCtrl* controller)
        : Node(node), Camera(camera), Controller(controller)
    {
    }

    const float* FogValue = nullptr;
    glm::vec4 Colour{1.0f};

    std::span<const glm::vec4> SetData() override;

private:
    qzNode& Node;
    const qzCamera& Camera;
    const qzSkinnedMeshCtrl* Controller;
};
}
