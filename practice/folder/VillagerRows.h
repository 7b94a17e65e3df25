#pragma once

#include "practice/folder/Content.h"

// The villagers' rows in the game's tables: what they look like, their words, and where the maps show them.
ContentPaths WriteVillagers(const std::filesystem::path& folder);
