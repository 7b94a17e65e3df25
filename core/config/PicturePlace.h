#pragma once

#include "platform/Window.h"

// Where the window shows the picture, which keeps its size and proportions when the window changes: as large as it fits
// there, and in the middle.
class PicturePlace
{
public:
    // A minimised window changes nothing.
    void SetWindowSize(Window::Point size);

    Window::Point ToPicture(Window::Point position) const;
    Window::Area ToWindow(const Window::Area& area) const;

    // Of a position that ToPicture() gives: it may lie beside the picture.
    static bool IsInPicture(Window::Point position);

    // There are bars above and below it, or beside it.
    bool HasBars() const { return Corner.X > 0 || Corner.Y > 0; }

private:
    float Scale = 1; // above 1 in a larger window
    Window::Point Corner{};
};
