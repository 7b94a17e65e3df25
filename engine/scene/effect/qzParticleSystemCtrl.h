#pragma once

#include "engine/scene/effect/EffectPlace.h"
#include "engine/scene/effect/qzParticleSystem.h"
#include "engine/scene/qzModifierCtrl.h"

namespace QZ3D
{
struct EffectVertex;

// Shows a particle effect: the render controller of one entity, whose node places the space of the particles. Let that
// be the world, or the particles move along with their emitter.
class qzParticleSystemCtrl final : public qzModifierCtrl
{
public:
    // The system is there as long as it is bound.
    explicit qzParticleSystemCtrl(qzParticleSystem& system) { Bind(system); }
    // As if newly made.
    void Bind(qzParticleSystem& system);
    void SetPlace(const EffectPlace& place) { Place = place; }

    qzCtrlType GetType() const override { return qzCtrlType::ParticleSystem; }
    void SetTime(uint32_t milliseconds) override;
    void Update(qzEntity& entity) override;
    void FillRenderOp(qzRenderOp& op, qzEntity& entity) override;

private:
    void WriteSquares(EffectVertex* vertices, size_t count) const;
    void WriteStreaks(EffectVertex* vertices, size_t count) const;

    qzParticleSystem* System;
    EffectPlace Place;
    qzParticles Particles;
    uint32_t Time;
    uint32_t Elapsed; // what the next step takes
    bool Stepped;     // since the time has changed
};
}
