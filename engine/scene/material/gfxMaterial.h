#pragma once

#include "engine/scene/material/gfxPass.h"

namespace QZ3D
{
// One way to draw a mesh: a draw for each pass, in their order.
struct gfxTechnique
{
    std::vector<gfxPass> Passes;
};

// How an entity looks. Entities share materials; whoever built one keeps it as long as an entity has it.
struct gfxMaterial
{
    gfxMaterial() = default;
    // With one technique of this one pass.
    explicit gfxMaterial(gfxPass pass);

    std::vector<gfxTechnique> Techniques;
    size_t Current = 0;
    // What has the same number is drawn together where the order does not count. A copy keeps it.
    uint32_t Kind = ++LastKind;

    // Null when there is no such technique.
    gfxTechnique* GetCurrentTechnique() { return Current < Techniques.size() ? &Techniques[Current] : nullptr; }
    // Of the current technique; null when there is none.
    gfxPass* GetFirstPass();

private:
    static inline uint32_t LastKind = 0;
};
}
