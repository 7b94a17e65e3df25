#pragma once

#include <filesystem>

// Composes and plays the music and the sounds of the practice world. The tune for the shore is served.
void WriteSounds(const std::filesystem::path& gameFolder, const std::filesystem::path& served);
