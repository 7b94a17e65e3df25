#include "gui/input/ShowLevelMessage.h"

#include "platform/WindowMessages.h"
#include "Show/GraphicsManager.h"

bool ShowLevelMessage::OnWindowMessage(uint32_t message, uintptr_t, intptr_t)
{
    if (message == WM_RBUTTONDOWN) // the camera is let go with the button, wherever that happens
    {
        GraphicsManager::Instance().GetCamera().StartCameraDrag();
    }
    return false;
}
