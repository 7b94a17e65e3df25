#pragma once

#include <span>
#include <string>

// What the player has switched on and off: a file of his settings with a byte for each.

// All stay as they are when the file is missing or has another length.
void ReadUserFlags(const std::string& file, std::span<bool> flags);
void WriteUserFlags(const std::string& file, std::span<const bool> flags);
