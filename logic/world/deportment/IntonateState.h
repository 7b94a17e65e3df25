/*
 * Declares the state of a chanting object, which holds its chant and the effect chain started for
 * it.
 */
#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/deportment/DeportmentState.h"
#include "logic/world/status/IntonateMgr.h"

// Stands and chants. The player breaks it off by walking.
class IntonateState final : public DeportmentState, public PoolBase<IntonateState, 64>
{
public:
    explicit IntonateState(const Chant& chant) : Performed(chant) {}

    uint32_t GetType() const override { return 3; }
    void Enter() override;
    void Exit() override;
    void OnSlowTick() override;

private:
    // The state keeps its own copy, as Enter reads it after the constructor has returned.
    const Chant Performed;
    uint32_t Effect = 0;
};
