#pragma once

#include <filesystem>

// The language folder: layouts, templates and scripts, as they lie in practice/localization, with the pictures that the
// build has drawn from the SVG files there. And the font.
void WriteLocalization(const std::filesystem::path& folder);
