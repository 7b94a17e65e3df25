#pragma once

#include "practice/art/Tasks.h"

#include <filesystem>

// Writes whoever lives in the practice world: their meshes, textures, actions and portraits.
void AddPeople(const std::filesystem::path& folder, Tasks& tasks);
