#pragma once

#include "UILogic/chat/ChatList.h"

struct ChatRecord;

// Lines of a private talk, for the windows that show one. The talk is named after whom the player talks to.
bool IsOfTalk(const ChatRecord& line, const std::u16string& partner);

// The text, by its key, that the server puts into a talk with such a line; null for what somebody says.
const char* GetTalkNotice(const ChatRecord& line);

// The words stand below the head, which has a colour of its own. A link in them can only lead
// to a place: ChatLogic knows no more of private lines.
constexpr std::u16string_view TalkHeadColour = u"|cff53f7f7";
ChatRow MakeTalkRow(const std::u16string& head, const std::u16string& words);
