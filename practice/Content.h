#pragma once

#include <filesystem>
#include <string_view>

// Writes a file of the practice world and makes the folders on its way; throws when it cannot.
void WriteContent(const std::filesystem::path& file, std::string_view content);

// Copies everything in a folder into the practice world.
void CopyContent(const std::filesystem::path& from, const std::filesystem::path& folder);
