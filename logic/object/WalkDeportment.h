#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/object/DeportmentState.h"

// The usual behaviour: an object walks or stands. A player who stands for long looks around.
class WalkDeportment final : public DeportmentState, public PoolBase<WalkDeportment, 256>
{
public:
    uint32_t GetType() const override { return 6; }
    void Enter() override;
    void OnSlowTick() override;
    void OnFixedStep() override;
    void OnActionEnded(ObjectAction action) override;

private:
    void Stand();

    // What an object does when something else has moved it stays until it walks again.
    enum class Doing
    {
        Other,
        Standing,
        LookingAround
    };
    Doing Now = Doing::Other;
    uint64_t StandingSince = 0;
};
