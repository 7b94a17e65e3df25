#pragma once

// The state machine, for those below it who ask for another state. It begins once they have returned. False when that
// is not allowed now.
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
