#pragma once

#include <cstdint>
#include <filesystem>

// "config.ini" and "patch.vn".
void WriteSettings(const std::filesystem::path& folder, uint16_t serverPort);
