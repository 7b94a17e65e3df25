/*
 * A state without an order: the base's call lists stay empty, so the three timed operations are
 * overridden.
 */
#pragma once

#include "core/state/MainStateBase.h"

// The choice of server and line.
class LoginState : public MainStateBase
{
public:
    explicit LoginState(StateMachineManager& owner) : MainStateBase(owner, "Login State......") {}

    void Update() override;
    void SlowTick() override;
    void Step() override;
    void OnNetMessage(const NetMessage& message) override;
};
