#pragma once

#include <filesystem>

// Paints the scene behind the login window: its map, models and textures.
void WriteLoginScene(const std::filesystem::path& gameFolder);
