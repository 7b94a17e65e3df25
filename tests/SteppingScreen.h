#pragma once

#include "tests/GlWindow.h"

// The first base of a game's fixture: each frame waits for the server and moves the clock, so that every run is the
// same, and nobody waits for real time.
struct SteppingScreen
{
    struct SteppingWindow final : GlWindow
    {
        uint32_t FrameMilliseconds() const override { return 20; }
    } Window;
};
