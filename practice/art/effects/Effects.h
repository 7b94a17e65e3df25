#pragma once

#include <filesystem>

// The effects of the practice world, from the table effects/effects.xml below the working folder.
void WriteEffects(const std::filesystem::path& gameFolder);
