#pragma once

#include "game/MainStateBase.h"

// The choice of a role.
class AdapterState : public MainStateBase
{
public:
    explicit AdapterState(StateMachineManager& owner);

    void OnNetMessage(const NetMessage& message) override;
};
