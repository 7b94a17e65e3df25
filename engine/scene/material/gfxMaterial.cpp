/*
 * Wraps a single pass into a material and finds the first pass of the technique that is current.
 */
#include "engine/scene/material/gfxMaterial.h"

#include <utility>

namespace QZ3D
{
gfxMaterial::gfxMaterial(gfxPass pass)
{
    Techniques.emplace_back().Passes.push_back(std::move(pass));
}

gfxPass* gfxMaterial::GetFirstPass()
{
    gfxTechnique* technique = GetCurrentTechnique();
    return technique && !technique->Passes.empty() ? &technique->Passes.front() : nullptr;
}
}
