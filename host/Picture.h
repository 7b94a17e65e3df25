#pragma once

#include "platform/Window.h"

#include <cstdint>
#include <filesystem>
#include <vector>

// Colours in rows, the top one first; 0xAARRGGBB.
struct Picture
{
    int Width = 0, Height = 0;
    std::vector<uint32_t> Pixels;

    uint32_t At(int x, int y) const { return Pixels.at(size_t(y * Width + x)); }
};

// What the current OpenGL context has drawn into framebuffer 0.
Picture ReadFrame(Window::Point size);

// Empty when there is no such PNG file.
Picture ReadPicture(const std::filesystem::path& file);
// False, with a line that says why, when the file cannot be written.
bool WritePicture(const std::filesystem::path& file, const Picture& picture);

// A part of it, in which each pixel is the mean of a square with that many on each side. What lies outside is cut off.
Picture Cut(const Picture& picture, const Window::Area& part, int side);

// Whether they have the same size, and no channel of a pixel differs by more of 255. Nothing looks like an
// empty one.
bool LookAlike(const Picture& one, const Picture& other, int tolerance);
