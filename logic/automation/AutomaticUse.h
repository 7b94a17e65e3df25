#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"

// Uses a thing for the player, as often as it is asked to and he could do it himself. He reads nothing each time that
// he cannot, and what the server has yet to answer is not wasted.
class AutomaticUse
{
public:
    // Anything of that id in his bags. False when nothing has come of it.
    bool Use(uint32_t thing);

private:
    CMSTimer Pause;
};
