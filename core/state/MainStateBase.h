#pragma once

#include "core/message/NetMessage.h"
#include "core/state/ManagerOrder.h"

class StateMachineManager;

// One of the game's states. Its order names the managers and windows that start, run and end with it. A state may be
// left inside any of its operations; those managers are released by then, and the rest of the list is left out.
class MainStateBase
{
public:
    // The title stands in the lines that the state prints.
    MainStateBase(StateMachineManager& owner, const char* title, const StateOrder& order = {});
    MainStateBase(const MainStateBase&) = delete;
    MainStateBase& operator=(const MainStateBase&) = delete;

    virtual void Enter();
    virtual void Exit();

    virtual void Update() { Call(ToUpdate); } // every frame
    virtual void SlowTick() { Call(ToTick); } // more than 50 ms apart
    virtual void Step() { Call(ToStep); }     // every 20 ms

    // Both go to the current data-stream control.
    virtual bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam);
    virtual void OnNetMessage(const NetMessage& message);

    // Nothing happens, and false, when this state is not the current one or one of both does not allow the switch.
    bool SwitchTo(MainStateBase& target);
    void SetCanSwitch(bool allowed) { SwitchAllowed = allowed; }

protected:
    ~MainStateBase() = default;

    StateMachineManager& Owner;

private:
    using Calls = std::vector<ManagerCall>;
    void Call(const Calls& calls);

    const char* Title;
    Calls LogicToSetUp, WindowsToSetUp;
    Calls ToUpdate, ToTick, ToStep;
    Calls WindowsToEnd, LogicToEnd;
    uint32_t EnterCount = 0;
    bool SwitchAllowed = true;
};
