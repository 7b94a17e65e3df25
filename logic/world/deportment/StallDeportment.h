#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/deportment/DeportmentState.h"

// A player stays behind his stall.
class StallDeportment final : public DeportmentState, public PoolBase<StallDeportment, 5>
{
public:
    uint32_t GetType() const override { return 1; }
    void Enter() override;
    bool AcceptsMoveSteps() const override { return false; }
};

// The keeper of a stall sits behind it, and its board stands in place of his name.
void ShowAtStall(GameObject& keeper, bool isThere);
bool IsAtStall(const GameObject& object);
