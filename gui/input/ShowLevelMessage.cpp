#include "gui/input/ShowLevelMessage.h"

#include "platform/WindowMessages.h"
#include "Show/GraphicsManager.h"

bool ShowLevelMessage::OnWindowMessage(uint32_t message, uintptr_t, intptr_t lParam)
{
    GraphicsManager& graphics = GraphicsManager::Instance();
    const Window::Point position{LowWord(lParam), HighWord(lParam)};
    switch (message)
    {
    case WM_MOUSEMOVE: graphics.OnMouseMove(position); break;
    case WM_LBUTTONDOWN: graphics.OnMouseButton(MouseButton::LeftDown, position); break;
    case WM_LBUTTONUP: graphics.OnMouseButton(MouseButton::LeftUp, position); break;
    case WM_RBUTTONDOWN:
        graphics.OnMouseButton(MouseButton::RightDown, position);
        graphics.GetCamera().StartCameraDrag(); // let go with the button, wherever that happens
        break;
    case WM_RBUTTONUP: graphics.OnMouseButton(MouseButton::RightUp, position); break;
    default: break;
    }
    return false;
}
