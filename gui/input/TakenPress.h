#pragma once

#include "platform/WindowMessages.h"

// The latest press of a mouse button, for whoever takes some of them before the widgets: what follows from such a press
// is for nobody else either.
class TakenPress
{
public:
    static bool IsPress(uint32_t message)
    {
        return message == WM_LBUTTONDOWN || message == WM_RBUTTONDOWN || message == WM_MBUTTONDOWN;
    }

    // Answers whether it is taken.
    bool Begin(uint32_t message, bool isTaken)
    {
        Press = isTaken ? message : 0;
        return isTaken;
    }
    // A double click or release that belongs to one that was taken.
    bool Owns(uint32_t message)
    {
        const bool isRelease = message == Press + 1, isDoubleClick = message == Press + 2;
        const bool isOwn = Press != 0 && (isRelease || isDoubleClick);
        Press = isRelease ? 0 : Press;
        return isOwn;
    }

private:
    uint32_t Press = 0; // none, or not taken
};
