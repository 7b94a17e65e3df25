#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/LayoutWindow.h"

// The faces of the chat: their table, and the window in which the player picks one.
class CEmotionManager final : public LayoutWindow, public Singleton<CEmotionManager>
{
public:
    void SetUp();

    // With its lower left corner there, or away again.
    void TogglePicker(UI::GUIPoint corner);
};
