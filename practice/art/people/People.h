#pragma once

#include <filesystem>

// Whoever lives in the practice world: their meshes, textures and actions.
void WritePeople(const std::filesystem::path& folder);
