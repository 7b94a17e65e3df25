#pragma once

#include "practice/art/Tasks.h"

#include <filesystem>

// Writes the pictures that players choose for their role into that folder.
void AddPortraits(const std::filesystem::path& folder, Tasks& tasks);
