#pragma once

#include "game/MainStateBase.h"

// Ends the game: the threads stop after their turn, and the host hears that the window may go.
class ExitState : public MainStateBase
{
public:
    explicit ExitState(StateMachineManager& owner) : MainStateBase(owner, "Exit State......") {}

    void Enter() override;
};
