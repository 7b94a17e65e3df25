#pragma once

#include <cstdint>
#include <litehtml/litehtml.h>
#include <vector>

// The picture of a page. What lies outside of the inner clip is left as it is.
class PageCanvas
{
public:
    void Resize(int width, int height);
    int GetWidth() const { return Width; }
    int GetHeight() const { return Height; }
    const std::vector<uint32_t>& GetPixels() const { return Pixels; }

    void PushClip(const litehtml::position& place);
    void PopClip();

    void Fill(const litehtml::position& place, litehtml::web_color color, int radius = 0);
    // Rows of `pitch` bytes that say how much of each pixel is covered.
    void Blend(int left, int top, int width, int height, const uint8_t* covered, int pitch, litehtml::web_color color);

private:
    void Mix(int x, int y, litehtml::web_color color, int covered);
    litehtml::position GetVisible(const litehtml::position& place) const;

    int Width = 0, Height = 0;
    std::vector<uint32_t> Pixels;
    std::vector<litehtml::position> Clips;
};
