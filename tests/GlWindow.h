#pragma once

#include "platform/window/SdlWindow.h"

#include <cstdlib>

// A window whose OpenGL context is current on the thread that made it, and which is the game's window as long as it
// lives. No display is needed. Tests and benchmarks stop without it.
class GlWindow : public SdlWindow
{
public:
    explicit GlWindow(int width = 640, int height = 480) : SdlWindow("Test", {width, height}, Extent::Sized)
    {
        if (!IsOpen() || !MakeContextCurrent())
        {
            abort();
        }
        GameWindow::Set(this);
    }

    ~GlWindow()
    {
        GameWindow::Set(nullptr);
        ReleaseContext();
    }
};
