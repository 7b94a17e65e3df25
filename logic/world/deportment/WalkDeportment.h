#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/deportment/DeportmentState.h"

// The usual behaviour: an object walks or stands. A player who stands for long looks around, and so does his soul. Who
// has fought stands ready to fight on.
class WalkDeportment final : public DeportmentState, public PoolBase<WalkDeportment, 256>
{
public:
    explicit WalkDeportment(ObjectAction rest = ObjectAction::Idle) : Rest(rest) {}

    uint32_t GetType() const override { return 6; }
    void Enter() override;
    void OnSlowTick() override;
    void OnFixedStep() override;
    void OnActionEnded(ObjectAction action) override;

private:
    void Stand();

    // Something else may move an object: the action that it has got by that stays until it walks again.
    enum class Doing
    {
        Other,
        Standing,
        LookingAround
    };
    const ObjectAction Rest;
    Doing Now = Doing::Other;
    uint64_t StandingSince = 0;
};
