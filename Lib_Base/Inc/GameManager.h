#pragma once

#include "Lib_Base/Inc/Register.h"

// A manager or window that begins, runs and ends with the states of the game. Who is called, and when, stands in the
// orders of the states (game); a class joins them with a line in Managers.cpp.
class GameManager : public virtual ListenerBase
{
public:
    virtual void SetUp() {}     // with each state that has it
    virtual void Update() {}    // every frame
    virtual void EndUpdate() {} // the second part of the frame's work, when others have to come in between
    virtual void SlowTick() {}  // more than 50 ms apart
    virtual void Step() {}      // every 20 ms
    virtual void Release() {}   // with the state. What it has opened and registered ends by itself

protected:
    ~GameManager() = default;
};
