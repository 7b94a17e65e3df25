#pragma once

#include <filesystem>

// The rings on the ground around whom the player has chosen.
void WriteHalos(const std::filesystem::path& gameFolder);
