#include "UILogic/chat/ChatWndEventManager.h"

void ChatWndEventManager::SetUp() {}
