#pragma once

#include "logic/social/ChatLogic.h"

// What somebody says, over his head for some seconds.
class CChatBubbleUI final : public IChatUIEvent, public Singleton<CChatBubbleUI>
{
public:
    void SetUp();

    void ShowBubble(std::u16string_view text, uint32_t speaker);
};
