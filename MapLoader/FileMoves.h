#pragma once

#include <filesystem>
#include <vector>

struct FileMove
{
    std::filesystem::path From, To;
    std::filesystem::path Copy; // beside its place, where that is on another disk
};

// Puts them in the place of those that are there. False with a log line, and nearly always before the first one has
// moved: what can be foreseen would leave old files among new ones.
bool MoveFiles(std::vector<FileMove> files);
