#pragma once

#include "platform/Window.h"

// What everybody may ask about the current frame. Logic thread only.
struct FrameInfo
{
    // In the picture, whose size may differ from the window's.
    Window::Point CursorPos{};

    static constexpr uint32_t StepTime = 20;

    // Milliseconds of the fixed steps that ran in this frame: 0, 20, 40 …
    uint32_t Elapsed = 0;
};
inline FrameInfo CurrentFrame;
