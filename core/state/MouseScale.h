#pragma once

#include "platform/Window.h"

// Brings positions in the window to positions in the picture, which keeps its size when the window changes.
class MouseScale
{
public:
    // A minimised window changes nothing.
    void SetWindowSize(Window::Point size);

    Window::Point ToPicture(Window::Point position) const
    {
        return {int32_t(float(position.X) * X), int32_t(float(position.Y) * Y)};
    }

private:
    float X = 1;
    float Y = 1;
};
