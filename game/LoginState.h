#pragma once

#include "game/MainStateBase.h"

// The choice of server and line.
class LoginState : public MainStateBase
{
public:
    explicit LoginState(StateMachineManager& owner);

    void Enter() override;
    void OnNetMessage(const NetMessage& message) override;
};
