#pragma once

#include "practice/art/Tasks.h"

#include <filesystem>

// Writes whatever players can be, wear and hold into the folder for avatars.
void AddHeroes(const std::filesystem::path& folder, Tasks& tasks);
