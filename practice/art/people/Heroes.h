#pragma once

#include <filesystem>

// The files of whatever players can be, wear and hold, in the folder for avatars.
void WriteHeroes(const std::filesystem::path& folder);
