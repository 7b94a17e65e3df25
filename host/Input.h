#pragma once

#include <cstdint>
#include <filesystem>
#include <SDL.h>
#include <vector>

// What happens once a frame is shown, and before the next one is drawn.
struct InputStep
{
    uint64_t Frame;                // the first is 1
    std::vector<SDL_Event> Events; // of the mouse and the keyboard
    std::filesystem::path Picture; // where that frame is saved; empty for none
};

// Adds what the lines of the file say; --help of the host lists what they can. False when a line makes no sense, which
// is told then, or when there is no such file.
bool ReadInput(const char* file, std::vector<InputStep>& steps);
