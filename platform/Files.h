#pragma once

#include <cstddef>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The game folder is the working folder. A path names a thing below it: letter case does not matter, '/' and '\' are
// alike, and leading or doubled slashes, "." and blanks at the end are ignored. No name leads out of the folder. Links
// are followed, as a player may keep the large folders elsewhere; whoever unpacks foreign files must not make any.
namespace Files
{
// The file as it lies on the disk; nothing for a missing file or a folder.
std::optional<std::filesystem::path> Find(std::string_view path);

// The whole file; nothing when it cannot be read or has more than 256 MB.
std::optional<std::vector<std::byte>> Read(std::string_view path);
std::optional<std::string> ReadText(std::string_view path);

// The names of the folders in this one, sorted.
std::vector<std::string> ListFolders(std::string_view path);

// Where a new file of that name goes: existing folders and an existing file keep their spelling, missing folders are
// made.
std::optional<std::filesystem::path> PlaceFor(std::string_view path);

// Writes the whole file, in place of one that is there. When that fails, with false, the old one stays as it was.
bool Write(std::string_view path, std::span<const std::byte> content);
}
