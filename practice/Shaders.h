#pragma once

#include <filesystem>

// The game's shaders. They lie in the project's folder practice/shaders as they will lie in the game folder.
void WriteShaders(const std::filesystem::path& folder);
