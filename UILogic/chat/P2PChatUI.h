#pragma once

#include "logic/social/ChatLogic.h"
#include "UILogic/chat/ChatList.h"
#include "UILogic/LayoutWindow.h"

// A talk with one other player, whom nobody else hears.
class P2PChatUI final : public LayoutWindow, public IChatUIEvent, public Singleton<P2PChatUI>
{
public:
    void SetUp();

    void OpenWith(const std::u16string& name);
    // Enter was pressed. False when the player writes elsewhere.
    bool SendIfTyping();
    // Of a face. False when he writes elsewhere.
    bool InsertIfTyping(const std::u16string& text);
};
