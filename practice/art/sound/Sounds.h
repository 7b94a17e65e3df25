#pragma once

#include <filesystem>

// Composes and plays the music and the sounds of the practice world.
void WriteSounds(const std::filesystem::path& gameFolder);
