#pragma once

#include "logic/quest/QstManager.h"

#include <optional>

// Links in texts of quests lead to places: they name the giver, the responder or a target.

// Nothing for data that names no place.
std::optional<QuestSpot> FindQuestSpot(std::string_view data);
std::u16string MakeQuestLink(const std::u16string& words, QuestSpot spot);

// "- wolves 1/3", with a link where the player can be led.
std::u16string GetTargetLine(const QuestEntry::Target& target, size_t index);
