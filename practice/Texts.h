#pragma once

#include <filesystem>

// The text tables of the language folder.
void WriteTexts(const std::filesystem::path& localization);
