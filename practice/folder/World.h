#pragma once

#include <cstdint>
#include <filesystem>

// Writes the practice world into the folder: everything that the game reads, and settings that lead it to the server
// on that port. Files of other names stay. Throws when something cannot be written.
void WriteWorld(const std::filesystem::path& folder, uint16_t serverPort);
// The same for a folder that is the world's alone: nothing of an earlier game outlives it but what the player has set,
// and the reports about what went wrong.
void RenewWorld(const std::filesystem::path& folder, uint16_t serverPort);
