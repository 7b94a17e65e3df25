/*
 * Puts the texture whose number the key track gives at the time last set into the first unit of
 * the material's first technique. The change stays in the material until that unit is written
 * again.
 */
#include "engine/scene/animation/qzTextureFrameAnimCtrl.h"

#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/qzEntity.h"

namespace QZ3D
{
// Also of a material that is drawn with another technique just now.
static gfxTextureUnit* GetFirstTextureUnit(const qzEntity& entity)
{
    gfxMaterial* material = entity.Material;
    if (!material || material->Techniques.empty() || material->Techniques[0].Passes.empty())
    {
        return nullptr;
    }
    gfxPass& pass = material->Techniques[0].Passes[0];
    return pass.TextureUnits.empty() ? nullptr : &pass.TextureUnits[0];
}

void qzTextureFrameAnimCtrl::Update(qzEntity& entity)
{
    gfxTextureUnit* unit = GetFirstTextureUnit(entity);
    if (!unit)
    {
        return;
    }
    std::optional<uint32_t> frame = Frames.Sample(Time);
    if (!frame)
    {
        unit->Texture = nullptr;
    }
    else if (*frame < Textures.size())
    {
        // With 4 textures, 3 shows the last one and 4 leaves what the unit had.
        unit->Texture = Textures[*frame];
    }
}
}
