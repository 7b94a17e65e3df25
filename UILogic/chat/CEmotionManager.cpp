#include "UILogic/chat/CEmotionManager.h"

void CEmotionManager::SetUp() {}

void CEmotionManager::TogglePicker(UI::GUIPoint) {}
