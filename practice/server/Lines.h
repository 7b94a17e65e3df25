#pragma once

#include "practice/server/Server.h"

// The worlds that the player can choose. Their lines count from 1.
extern const std::vector<ServerGroupRecord> PracticeGroups;

// Of the first group for an id that there is not. A line that there is not is closed.
ServerLine FindPracticeLine(uint8_t group, uint8_t line);

// Tells the player in the world of the lines and moves him to the one that he asks for. The group is the one that he
// has chosen.
void ServeLines(PracticeServer& server, std::shared_ptr<const uint8_t> group);
