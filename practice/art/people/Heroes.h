#pragma once

#include "practice/art/Tasks.h"

#include <filesystem>

// Writes whatever players can be, wear and hold into the folder for avatars, and what is served of it.
void AddHeroes(const std::filesystem::path& folder, const std::filesystem::path& served, Tasks& tasks);
