#pragma once

#include "logic/social/ChatLogic.h"
#include "UILogic/chat/ChatList.h"
#include "UILogic/LayoutWindow.h"

// The chat at the lower edge of the picture: what was said, and the line that the player writes.
class ChatInWinUI final : public LayoutWindow, public IChatUIEvent, public Singleton<ChatInWinUI>
{
public:
    void SetUp();

    void ShowChat(bool isShown);
    // Words that stand for a thing, a skill or a place, into the line that he writes.
    void InsertLink(const std::u16string& words, const ChatField& data);
    // A face, by its code, into the same.
    void InsertText(const std::u16string& text);
};
