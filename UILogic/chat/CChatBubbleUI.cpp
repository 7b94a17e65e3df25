#include "UILogic/chat/CChatBubbleUI.h"

void CChatBubbleUI::SetUp() {}

void CChatBubbleUI::ShowBubble(std::u16string_view, uint32_t) {}
