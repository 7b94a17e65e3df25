/*
 * Passes the mouse on to the 3D view in two ways: Update reports where it hovers, and window
 * messages bring the left and right buttons. The handler answers false in every case, so it never
 * keeps a message from others.
 */
#include "gui/input/ShowLevelMessage.h"

#include "core/config/FrameInfo.h"
#include "gui/widget/GUIManager.h"
#include "platform/WindowMessages.h"
#include "Show/GraphicsManager.h"

void ShowLevelMessage::Update()
{
    GraphicsManager& graphics = GraphicsManager::Instance();
    const bool isOverGUI = UI::GUIManager::Exists() && UI::GUIManager::Instance().IsMouseOverGUI();
    // A camera drag counts as leaving, so nothing in the scene is hovered while the view turns.
    if (isOverGUI || UI::GUIManager::IsHidden() || graphics.GetCamera().IsDragged() ||
        !PicturePlace::IsInPicture(CurrentFrame.CursorPos))
    {
        graphics.OnMouseLeave();
    }
    else
    {
        graphics.OnMouseMove(CurrentFrame.CursorPos);
    }
}

bool ShowLevelMessage::OnWindowMessage(uint32_t message, uintptr_t, intptr_t lParam)
{
    GraphicsManager& graphics = GraphicsManager::Instance();
    const Window::Point position{LowWord(lParam), HighWord(lParam)};
    // Only presses are tested against the picture: a button pressed inside and released outside
    // must still come up.
    const bool isPressed = message == WM_LBUTTONDOWN || message == WM_RBUTTONDOWN;
    if (isPressed && !PicturePlace::IsInPicture(position))
    {
        return false; // nobody means what he cannot see
    }
    switch (message)
    {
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
