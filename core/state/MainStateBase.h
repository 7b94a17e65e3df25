#pragma once

#include "core/message/NetMessage.h"

class StateMachineManager;

// One of the game's states. Each lists the managers and windows that start, run and end with it. A state may be left
// inside any of its operations; those managers are released by then.
class MainStateBase
{
public:
    // The title stands in the lines that the state prints.
    MainStateBase(StateMachineManager& owner, const char* title) : Owner(owner), Title(title) {}
    MainStateBase(const MainStateBase&) = delete;
    MainStateBase& operator=(const MainStateBase&) = delete;

    virtual void Enter();
    virtual void Exit();

    virtual void Update() {}   // every frame
    virtual void SlowTick() {} // more than 50 ms apart
    virtual void Step() {}     // every 20 ms

    // Both go to the current data-stream control.
    virtual bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam);
    virtual void OnNetMessage(const NetMessage& message);

    // Nothing happens, and false, when this state is not the current one or one of both does not allow the switch.
    bool SwitchTo(MainStateBase& target);
    void SetCanSwitch(bool allowed) { SwitchAllowed = allowed; }

protected:
    ~MainStateBase() = default;

    // The count of entries, this one included, tells what is set up for the first time.
    virtual void SetUpLogic(uint32_t /*enterCount*/) {}
    virtual void SetUpWindows(uint32_t /*enterCount*/) {}
    virtual void TearDownWindows(uint32_t /*enterCount*/) {}
    virtual void TearDownLogic(uint32_t /*enterCount*/) {}

    StateMachineManager& Owner;

private:
    const char* Title;
    uint32_t EnterCount = 0;
    bool SwitchAllowed = true;
};
