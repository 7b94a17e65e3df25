#pragma once

#include "practice/folder/Content.h"

// The game's shaders. They lie in the project's folder practice/shaders as they will lie in the game folder.
ContentPaths WriteShaders(const std::filesystem::path& folder);
