#pragma once

#include <filesystem>

// The scripts of the language folder.
void WriteScripts(const std::filesystem::path& localization);
