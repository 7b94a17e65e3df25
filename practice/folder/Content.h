#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_set>

// Where the files of the practice world lie.
using ContentPaths = std::unordered_set<std::string>;

// Writes a file of the practice world and makes the folders on its way; throws when it cannot.
void WriteContent(const std::filesystem::path& file, std::string_view content);

// Copies everything in a folder into the practice world, but for files that are there and have changed on neither side
// since. Says which are there now.
ContentPaths CopyContent(const std::filesystem::path& from, const std::filesystem::path& folder);

// Takes everything else out of the folder.
void RemoveOthers(const std::filesystem::path& folder, const ContentPaths& content);
