#include "UILogic/chat/P2PChatUI.h"

void P2PChatUI::SetUp() {}

void P2PChatUI::OpenWith(const std::u16string&) {}

bool P2PChatUI::SendIfTyping()
{
    return false;
}

bool P2PChatUI::InsertIfTyping(const std::u16string&)
{
    return false;
}
