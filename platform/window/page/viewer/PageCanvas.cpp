/*
 * Paints into an array of opaque 32-bit pixels, within a stack of clips. Fill() and Blend() cut
 * their area to what is visible and pass each pixel with its coverage to Mix(), which checks no
 * bounds itself. Each clip is stored already cut to the one below it, and the lowest to the
 * canvas, so looking at the last is enough. Clips pushed before a Resize() would keep the old
 * bounds, and each PopClip() needs a PushClip() before it.
 */
#include "platform/window/page/viewer/PageCanvas.h"

#include <algorithm>
#include <cmath>

namespace
{
litehtml::position Intersect(const litehtml::position& one, const litehtml::position& other)
{
    const int left = std::max(one.left(), other.left()), top = std::max(one.top(), other.top());
    // Areas that don't meet get a size of 0 instead of a negative one, and the loops over them do
    // nothing.
    return {left, top, std::max(std::min(one.right(), other.right()) - left, 0),
            std::max(std::min(one.bottom(), other.bottom()) - top, 0)};
}

// How much of the pixel lies inside of rounded corners, of 255. `x` and `y` count from the nearer edges.
int GetCovered(int x, int y, int radius)
{
    if (x >= radius || y >= radius)
    {
        return 255;
    }
    // Measured from the middle of the pixel to the centre of the corner's circle, with a soft edge
    // one pixel wide. With a radius of 2, the corner pixel 0,0 is 2.12 away and gets 96 of 255,
    // its neighbour 1,0 gets 234.
    const float distance = std::hypot(float(radius) - float(x) - 0.5f, float(radius) - float(y) - 0.5f);
    return int(std::clamp(float(radius) - distance + 0.5f, 0.0f, 1.0f) * 255);
}
}

void PageCanvas::Resize(int width, int height)
{
    Width = width;
    Height = height;
    Pixels.assign(size_t(width) * size_t(height), 0xFF000000);
}

void PageCanvas::PushClip(const litehtml::position& place)
{
    Clips.push_back(GetVisible(place));
}

void PageCanvas::PopClip()
{
    Clips.pop_back();
}

litehtml::position PageCanvas::GetVisible(const litehtml::position& place) const
{
    return Intersect(place, Clips.empty() ? litehtml::position(0, 0, Width, Height) : Clips.back());
}

void PageCanvas::Fill(const litehtml::position& place, litehtml::web_color color, int radius)
{
    const litehtml::position visible = GetVisible(place);
    for (int y = visible.top(); y < visible.bottom(); ++y)
    {
        for (int x = visible.left(); x < visible.right(); ++x)
        {
            // The distances count from `place` and not from the visible part, so a clip cuts a
            // rounded corner off instead of moving it.
            Mix(x, y, color,
                GetCovered(std::min(x - place.left(), place.right() - 1 - x),
                           std::min(y - place.top(), place.bottom() - 1 - y), radius));
        }
    }
}

void PageCanvas::Blend(int left, int top, int width, int height, const uint8_t* covered, int pitch,
                       litehtml::web_color color)
{
    const litehtml::position visible = GetVisible({left, top, width, height});
    for (int y = visible.top(); y < visible.bottom(); ++y)
    {
        for (int x = visible.left(); x < visible.right(); ++x)
        {
            // The index counts from the uncut left and top, so a letter that is partly clipped
            // still reads its own rows and columns.
            Mix(x, y, color, covered[(y - top) * pitch + x - left]);
        }
    }
}

void PageCanvas::Mix(int x, int y, litehtml::web_color color, int covered)
{
    uint32_t& pixel = Pixels[size_t(y) * size_t(Width) + size_t(x)];
    const int part = covered * color.alpha / 255;
    auto mix = [&](int shift, int value)
    {
        const int old = int(pixel >> shift & 0xFF);
        // The result lies between the old value and the new, so no channel spills into the next.
        // Black with a part of 128 over white gives 255 - 128 = 127.
        return uint32_t(old + (value - old) * part / 255) << shift;
    };
    pixel = 0xFF000000 | mix(16, color.red) | mix(8, color.green) | mix(0, color.blue);
}
