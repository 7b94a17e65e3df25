#include "UILogic/chat/ChatRecordUI.h"

void ChatRecordUI::SetUp() {}

void ChatRecordUI::OpenFor(const std::u16string&) {}
