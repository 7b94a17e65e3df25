#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/deportment/DeportmentState.h"

// An NPC stands where it is, and stretches now and then.
class NPCDeportment final : public DeportmentState, public PoolBase<NPCDeportment, 50>
{
public:
    uint32_t GetType() const override { return 5; }
    void Enter() override { Stand(); }
    void OnSlowTick() override;
    void OnActionEnded(ObjectAction) override { Stand(); }
    bool AcceptsMoveSteps() const override { return false; }

private:
    void Stand();

    uint64_t StandsUntil = 0;
};
