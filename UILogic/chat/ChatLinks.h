#pragma once

#include "gui/widget/ElementRef.h"
#include "logic/social/ChatRecord.h"

// What a line of the chat can lead to: the digit behind the "|c" of its data.
enum class ChatLinkKind : uint8_t
{
    Pet = 1,
    Thing,
    Skill,
    Place = 5
};

// A link that the player has clicked.
struct ChatLink
{
    int32_t Line; // of ChatLogic
    size_t Index; // in that line
    std::u16string Data;
    UI::ElementRef<> Widget; // its words
};

ColorRecord GetChatLinkColor(std::u16string_view data);
void ActivateChatLink(const ChatLink& link);
