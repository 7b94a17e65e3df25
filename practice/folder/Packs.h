#pragma once

#include <filesystem>

// Adds to a folder that is served what the game asks for first: the lists of all that lies there, and the archives of
// what comes in one piece.
void PackServed(const std::filesystem::path& folder);

// The game has the version before, of everything.
void WritePackVersion(const std::filesystem::path& gameFolder);
