#pragma once

#include "core/config/PicturePlace.h"

// What everybody may ask about the current frame. Logic thread only.
struct FrameInfo
{
    PicturePlace Place;
    Window::Point CursorPos{}; // in the picture

    // Milliseconds since the frame before. What is only seen moves by them, in each frame.
    uint32_t Elapsed = 0;

    // Milliseconds of a fixed step, by which the rules move, and how many steps have run in this frame.
    static constexpr uint32_t StepTime = 20;
    uint32_t Steps = 0;

    // How much of the time until the next one has passed, from 0 to 1: who walks is seen on the way to where his last
    // step has led him.
    float StepPart = 1.0f;
};
inline FrameInfo CurrentFrame;
