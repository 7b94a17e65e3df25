#pragma once

#include "practice/formats/Image.h"

#include <filesystem>
#include <string>

// Cuts the cursors out of their sheet and writes a file for each. The drawing, a file below the working folder, says
// where they lie, which pixel points, and how long each picture of a moving one is seen.
void WriteCursors(const PracticeImage& sheet, const std::string& drawing, const std::filesystem::path& folder);
