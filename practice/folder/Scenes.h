#pragma once

#include "practice/folder/Content.h"

// Maps with their models and textures. practice/art has painted them when the project was built.
ContentPaths WriteScenes(const std::filesystem::path& folder);

// What the game downloads while it runs, as if it had done so.
void WriteServed(const std::filesystem::path& folder);
