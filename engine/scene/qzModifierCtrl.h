#pragma once

#include "engine/gfx/qzRenderOp.h"

#include <cstdint>

namespace QZ3D
{
class qzEntity;

enum class qzCtrlType
{
    SkinnedMesh,
    TextureCoordinates,
    TextureFrames,
    RibbonTrail,
    ParticleSystem
};

// Animates or makes the geometry of the entities that it is bound to. An entity hands it the index and the time of its
// binding and then lets it update; the same values again change nothing.
class qzModifierCtrl
{
public:
    qzModifierCtrl() = default;
    qzModifierCtrl(const qzModifierCtrl&) = delete;
    qzModifierCtrl& operator=(const qzModifierCtrl&) = delete;
    // First take it out of its entities.
    virtual ~qzModifierCtrl() = default;

    virtual qzCtrlType GetType() const = 0;

    // Which of its animations plays. False when there is no such animation.
    virtual bool SetIndex(uint32_t) { return false; }
    virtual void SetTime(uint32_t milliseconds) = 0;
    virtual void Update(qzEntity& entity) = 0;

    // Only asked when it is the render controller of the entity.
    virtual void FillRenderOp(qzRenderOp&, qzEntity&) {}
};
}
