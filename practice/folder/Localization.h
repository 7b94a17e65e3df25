#pragma once

#include "practice/folder/Content.h"

// The language folder: layouts, templates and scripts, as they lie in practice/localization. And what the build makes:
// the pictures of the interface, drawn from SVG files, and the font.
ContentPaths WriteLocalization(const std::filesystem::path& folder);
