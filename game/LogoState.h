#pragma once

#include "game/MainStateBase.h"

// The login window. The connection begins anew with each entry.
class LogoState : public MainStateBase
{
public:
    explicit LogoState(StateMachineManager& owner);

    void Enter() override;
    void OnNetMessage(const NetMessage& message) override;
};
