#include "UILogic/chat/ChatInWinUI.h"

void ChatInWinUI::SetUp() {}

void ChatInWinUI::ShowChat(bool) {}

void ChatInWinUI::InsertLink(const std::u16string&, const ChatField&) {}

void ChatInWinUI::InsertText(const std::u16string&) {}
