#pragma once

#include "game/MainStateBase.h"

// Waits and passes records on.
class LoadingState : public MainStateBase
{
public:
    explicit LoadingState(StateMachineManager& owner) : MainStateBase(owner, "Loading State......") {}
};
