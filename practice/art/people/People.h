#pragma once

#include "practice/art/Tasks.h"

#include <filesystem>

// Writes whoever lives in the practice world: their meshes, textures, actions and portraits. The finest robe
// is served.
void AddPeople(const std::filesystem::path& folder, const std::filesystem::path& served, Tasks& tasks);
