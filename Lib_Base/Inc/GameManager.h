#pragma once

#include "Lib_Base/Inc/Register.h"

// A manager or window that lives with a state of the game: its place in the list of that state (game) is all that it
// needs. Each function here is called for the whole list, in its order; only Release() goes backwards.
#pragma GCC diagnostic push
#pragma GCC diagnostic error "-Woverloaded-virtual" // one with a parameter too many would never be called
class GameManager : public virtual ListenerBase
{
public:
    virtual void SetUp() {}     // with the state, once all others of the list live
    virtual void Update() {}    // every frame
    virtual void EndUpdate() {} // once all others have updated, for what shows their work
    virtual void SlowTick() {}  // more than 50 ms apart
    virtual void Step() {}      // every 20 ms
    virtual void Release() {}   // with the state. What it has opened and registered ends by itself

protected:
    ~GameManager() = default;
};
#pragma GCC diagnostic pop
