#pragma once

#include "practice/art/Tasks.h"

#include <filesystem>

// Writes the pictures that players choose for their role, and those of the villagers, into that folder.
void AddPortraits(const std::filesystem::path& folder, Tasks& tasks);
