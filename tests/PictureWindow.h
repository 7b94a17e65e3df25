#pragma once

#include "tests/GlWindow.h"
#include "tests/Picture.h"

#include <epoxy/gl.h>

// Keeps each picture that is presented.
class PictureWindow : public GlWindow
{
public:
    using GlWindow::GlWindow;

    void Present() override
    {
        Point size = ClientSize();
        Shown = {size.X, size.Y, std::vector<D3DCOLOR>(size_t(size.X * size.Y))};
        for (int y = 0; y < size.Y; ++y)
        {
            glReadPixels(0, size.Y - 1 - y, size.X, 1, GL_BGRA, GL_UNSIGNED_BYTE, &Shown.Pixels[size_t(y * size.X)]);
        }
        GlWindow::Present();
    }

    Picture Shown;
};
