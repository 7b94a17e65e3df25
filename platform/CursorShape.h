#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

// What the mouse cursor looks like: one picture, or several that follow one another again and again.
struct CursorShape
{
    struct Picture
    {
        int32_t Width, Height;
        int32_t HotX, HotY;           // the pixel that points
        std::vector<uint32_t> Pixels; // A8R8G8B8 in rows, the top one first
    };
    struct Step
    {
        size_t Picture;
        uint32_t Milliseconds;
    };

    std::vector<Picture> Pictures;
    std::vector<Step> Steps;
};
