#pragma once

#include <filesystem>

// Maps with their models and textures. practice/art has painted them when the project was built.
void WriteScenes(const std::filesystem::path& folder);
