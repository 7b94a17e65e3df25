#include "engine/scene/animation/qzTextureAnimCtrl.h"

#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/qzEntity.h"

namespace QZ3D
{
void qzTextureAnimCtrl::Update(qzEntity& entity)
{
    gfxPass* pass = entity.Material ? entity.Material->GetFirstPass() : nullptr;
    std::optional<glm::vec3> offset = Offsets.Sample(Time);
    if (!pass || !offset || TextureUnit >= pass->TextureUnits.size())
    {
        return;
    }
    glm::mat4& matrix = pass->TextureUnits[TextureUnit].Matrix;
    matrix = IdentityMatrix;
    matrix[2][0] = offset->x;
    matrix[2][1] = offset->z;
}
}
