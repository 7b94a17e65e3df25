#include "UILogic/chat/ChatOutIEWin.h"

void ChatOutIEWin::SetUp() {}

void ChatOutIEWin::ShowPage(bool) {}
