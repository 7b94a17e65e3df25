#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/deportment/DeportmentState.h"

// Falls, and lies there until somebody revives it.
class DeadPerformState final : public DeportmentState, public PoolBase<DeadPerformState, 64>
{
public:
    // One that has fallen before lies there at once.
    explicit DeadPerformState(bool hasFallen) : Fallen(hasFallen) {}
    bool HasFallen() const { return Fallen; }

    uint32_t GetType() const override { return 1; }
    void Enter() override;
    void OnActionEnded(ObjectAction action) override;
    bool AcceptsMoveSteps() const override { return false; }

private:
    bool Fallen;
};
