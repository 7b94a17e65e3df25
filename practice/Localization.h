#pragma once

#include <filesystem>

// The language folder: layouts, templates and scripts. They lie in the project's folder practice/localization as they
// will lie in the game; the build has drawn their pictures from the SVG files beside them. And the font.
void WriteLocalization(const std::filesystem::path& folder);
