#pragma once

#include "platform/d3d9/D3d9Types.h"
#include "tests/GlWindow.h"

#include <cmath>
#include <epoxy/gl.h>
#include <gtest/gtest.h>
#include <vector>

// Colours in rows, the top one first.
struct Picture
{
    int Width = 0, Height = 0;
    std::vector<D3DCOLOR> Pixels;

    D3DCOLOR At(int x, int y) const { return Pixels.at(size_t(y * Width + x)); }
};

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

// Each channel may differ by 2 of 255.
inline testing::AssertionResult Near(D3DCOLOR seen, D3DCOLOR expected)
{
    for (int shift = 0; shift < 32; shift += 8)
    {
        if (std::abs(int(seen >> shift & 0xFF) - int(expected >> shift & 0xFF)) > 2)
        {
            return testing::AssertionFailure() << std::hex << "seen " << seen << ", expected " << expected;
        }
    }
    return testing::AssertionSuccess();
}
