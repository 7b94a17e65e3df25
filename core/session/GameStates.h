#pragma once

// The state machine, for those below it who ask for another state. False when that is not allowed now. Whoever is
// released with the current state may be gone when the call returns.
class IGameStates
{
public:
    virtual bool RequestLogo() = 0;
    virtual bool RequestLogin() = 0;
    virtual bool RequestExit() = 0;

protected:
    ~IGameStates() = default;
};

inline IGameStates* GameStates = nullptr; // lives longer than each manager
