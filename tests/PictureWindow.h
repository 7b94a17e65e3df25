#pragma once

#include "tests/GlWindow.h"
#include "tests/Picture.h"

// Keeps each picture that is presented.
class PictureWindow : public GlWindow
{
public:
    using GlWindow::GlWindow;

    void Present() override
    {
        Shown = ReadFrame(ClientSize());
        GlWindow::Present();
    }

    Picture Shown;
};
