#pragma once

#include "platform/Window.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <SDL.h>
#include <string>
#include <vector>

// What happens once a frame is shown, and before the next one is drawn.
struct InputStep
{
    uint64_t Frame;                // the first is 1
    std::vector<SDL_Event> Events; // of the mouse and the keyboard
    std::filesystem::path Picture; // where that frame is saved; empty for none
    // Nothing else happens, and no frame counts, until this part of the screen looks like the picture.
    std::optional<Window::Area> Awaited;
    std::string Line;    // of the file, and its place there
    bool OnPage = false; // what happens, and the picture, mean the page beside the game
};

// Adds what the lines of the file say; --help of the host lists what they can. False when a line makes no sense, which
// is told then, or when there is no such file.
bool ReadInput(const char* file, std::vector<InputStep>& steps);
