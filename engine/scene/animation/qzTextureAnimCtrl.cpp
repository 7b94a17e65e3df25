/*
 * Slides a texture by replacing one texture unit's matrix with a shift sampled at the time last
 * set.
 */
#include "engine/scene/animation/qzTextureAnimCtrl.h"

#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/qzEntity.h"

namespace QZ3D
{
void qzTextureAnimCtrl::Update(qzEntity& entity)
{
    gfxTechnique* technique = entity.Material ? entity.Material->GetCurrentTechnique() : nullptr;
    std::optional<glm::vec3> offset = Offsets.Sample(Time);
    if (!technique || !offset || Pass >= technique->Passes.size() ||
        TextureUnit >= technique->Passes[Pass].TextureUnits.size())
    {
        return;
    }
    glm::mat4& matrix = technique->Passes[Pass].TextureUnits[TextureUnit].Matrix;
    matrix = IdentityMatrix;
    // This row, not the fourth, shifts two-dimensional coordinates: an offset of (0.25, 0, 0.5)
    // adds 0.25 to u.
    matrix[2][0] = offset->x;
    matrix[2][1] = offset->z;
}
}
