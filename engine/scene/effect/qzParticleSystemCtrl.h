#pragma once

#include "engine/scene/effect/EffectPlace.h"
#include "engine/scene/effect/qzParticleSystem.h"
#include "engine/scene/qzModifierCtrl.h"

namespace QZ3D
{
struct EffectVertex;
class qzCamera;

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
    // Whom the particles face; null for whoever looks along z.
    void SetCamera(const qzCamera* camera) { Camera = camera; }
    // Takes all particles away. When only the time goes back, they go on: the effect is a loop.
    void Clear();

    qzCtrlType GetType() const override { return qzCtrlType::ParticleSystem; }
    void SetTime(uint32_t milliseconds) override;
    void Update(qzEntity& entity) override;
    void FillRenderOp(qzRenderOp& op, qzEntity& entity) override;

private:
    void Step(const std::optional<glm::mat4>& place);
    // The rows of `view` are its right, up and look.
    void WriteSquares(EffectVertex* vertices, size_t count, const glm::mat3& view) const;
    void WriteStreaks(EffectVertex* vertices, size_t count, const glm::mat3& view) const;

    qzParticleSystem* System;
    EffectPlace Place;
    const qzCamera* Camera;
    qzParticles Particles;
    uint32_t Time;
    uint32_t Elapsed; // what the next step takes
    bool Stepped;     // since the time has changed
};
}
