#pragma once

#include "logic/quest/QstManager.h"

#include <optional>

namespace UI
{
class IGUIElement;
struct GUIEvent;
}

// Texts about quests. Their links lead to places: they name the giver, the responder or a target. The widget of such a
// text has the number of its quest as its user id.

// In a colour of the quests' own texts, and white after it.
std::u16string PaintQuestText(const std::u16string& text, const char* colour);
std::u16string MakeQuestLink(const std::u16string& words, QuestSpot spot);
// "- wolves 1/3", with a link where the player can be led.
std::u16string GetTargetLine(const QuestEntry::Target& target, size_t index);

// True for a click on a link: the player is on his way.
bool FollowQuestLink(const UI::GUIEvent& event);
// In any widget of that area; null when it is not there.
UI::IGUIElement* FindQuestLink(const UI::IGUIElement& area, uint32_t quest, QuestSpot spot);
