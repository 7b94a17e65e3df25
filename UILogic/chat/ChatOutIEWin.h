#pragma once

#include "logic/social/ChatLogic.h"

// The chat as a page in a window of its own beside the game's.
class ChatOutIEWin final : public IChatUIEvent, public Singleton<ChatOutIEWin>
{
public:
    void SetUp();

    void ShowPage(bool isShown);
};
