#pragma once

#include <filesystem>

// Saves what the current OpenGL context has drawn into framebuffer 0 as PNG, with the upper row first.
bool SavePicture(const std::filesystem::path& file, int width, int height);
