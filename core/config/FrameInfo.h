#pragma once

#include "core/config/PicturePlace.h"

// What everybody may ask about the current frame. Logic thread only.
struct FrameInfo
{
    PicturePlace Place;
    Window::Point CursorPos{}; // in the picture

    // Milliseconds of a fixed step, and of those that ran in this frame: 0, 20, 40 …
    static constexpr uint32_t StepTime = 20;
    uint32_t Elapsed = 0;

    // How much of the time until the next one has passed, from 0 to 1: who walks is seen on the way to where his last
    // step has led him.
    float StepPart = 1.0f;
};
inline FrameInfo CurrentFrame;
