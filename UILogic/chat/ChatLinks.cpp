#include "UILogic/chat/ChatLinks.h"

ColorRecord GetChatLinkColor(std::u16string_view)
{
    return {};
}

void ActivateChatLink(const ChatLink&) {}
