#pragma once

#include "platform/Window.h"
#include "platform/WindowMessages.h"

#include <algorithm>
#include <cstdlib>

// A button that went down, and when.
struct MousePress
{
    int Button = 0;
    Window::Point Place{};
    uint64_t Time = 0; // of Clock, in milliseconds; 0 for none

    // Whether the other one is the second of a double click.
    bool IsRepeatedBy(const MousePress& next) const
    {
        constexpr int samePlace = 4;
        const int way = std::max(std::abs(next.Place.X - Place.X), std::abs(next.Place.Y - Place.Y));
        return Time != 0 && next.Button == Button && next.Time - Time < DoubleClickTime && way <= samePlace;
    }
};
