#include "engine/scene/animation/SMShaderConstListener.h"

#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/node/qzNode.h"
#include "engine/scene/qzCamera.h"

#include <algorithm>
#include <glm/matrix.hpp>

namespace QZ3D
{
size_t WriteBones(std::span<const qzBoneMatrix> bones, std::span<glm::vec4> registers)
{
    size_t count = std::min(bones.size(), registers.size() / 3);
    for (size_t i = 0; i < count; ++i)
    {
        std::copy(bones[i].Rows.begin(), bones[i].Rows.end(), &registers[3 * i]);
    }
    return 3 * count;
}

static void WriteMatrix(const glm::mat4& matrix, glm::vec4* registers)
{
    glm::mat4 columns = glm::transpose(matrix);
    std::copy(&columns[0], &columns[0] + 4, registers);
}

std::span<const glm::vec4> SMShaderConstListener::SetData()
{
    static constexpr size_t firstBone = 12;
    static std::array<glm::vec4, firstBone + 3 * MaxBones> registers; // all listeners write the same

    WriteMatrix(Node.GetWorldMatrix(), &registers[0]);
    WriteMatrix(Camera.GetViewProjMatrix(), &registers[4]);
    registers[10] = glm::vec4(Camera.GetPosition(), FogValue ? *FogValue : registers[10].w);
    registers[11] = Colour;

    static constexpr qzBoneMatrix atRest;
    std::span<const qzBoneMatrix> bones = Controller ? Controller->GetBones() : std::span(&atRest, 1);
    return std::span(registers).first(firstBone + WriteBones(bones, std::span(registers).subspan(firstBone)));
}
}
