#pragma once

#include "core/message/NetMessage.h"
#include "game/ManagerOrder.h"

class StateMachineManager;

// One of the game's states. Its order names the managers and windows that start, run and end with it.
class MainStateBase
{
public:
    // The title stands in the lines that the state prints.
    MainStateBase(StateMachineManager& owner, const char* title, const StateOrder& order = {});
    MainStateBase(const MainStateBase&) = delete;
    MainStateBase& operator=(const MainStateBase&) = delete;

    virtual void Enter();
    virtual void Exit();

    virtual void Update() { Run(Calls.Update); }     // every frame
    virtual void SlowTick() { Run(Calls.SlowTick); } // more than 50 ms apart
    virtual void Step() { Run(Calls.Step); }         // every 20 ms

    // Both go to the current data-stream control.
    virtual bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam);
    virtual void OnNetMessage(const NetMessage& message);

    // Nothing happens, and false, when this state is not the current one or one of both does not allow the switch.
    bool SwitchTo(MainStateBase& target);
    void SetCanSwitch(bool allowed) { SwitchAllowed = allowed; }

    const StateCalls& GetCalls() const { return Calls; }

protected:
    ~MainStateBase() = default;

    StateMachineManager& Owner;

private:
    static void Run(const ManagerCalls& calls);

    const char* Title;
    StateCalls Calls;
    bool SwitchAllowed = true;
};
