#pragma once

#include "practice/Login.h"

#include <filesystem>

// Writes the practice world into the folder: everything that the game reads, and settings that lead it to the server
// on that port. Files of other names stay. Throws when something cannot be written.
void WriteWorld(const std::filesystem::path& folder, uint16_t serverPort);

// Teaches the server to play the practice world.
void ServeWorld(PracticeServer& server, LoginAnswers answers = {});
