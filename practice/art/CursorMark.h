#pragma once

#include <filesystem>

// The mark on the ground where the player clicked: rings that draw together.
void WriteCursorMark(const std::filesystem::path& gameFolder);
