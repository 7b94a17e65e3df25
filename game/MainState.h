#pragma once

#include "game/MainStateBase.h"

// The game world.
class MainState : public MainStateBase
{
public:
    explicit MainState(StateMachineManager& owner);
};
