/*
 * Waits for one mouse press and hands the object below it to the function given to Begin. The
 * press ends the mode whether or not it hits something, and Press then answers for the messages
 * that follow it.
 */
#include "logic/world/PickMode.h"

#include "gui/input/PreUIMessage.h"
#include "gui/widget/GUIManager.h"
#include "logic/object/GameObjectManager.h"
#include "logic/world/TargetGameObjectManager.h"
#include "Show/GraphicsManager.h"

// The one that a click would mean.
static GameObject* FindObjectAt(Window::Point position)
{
    GraphicsManager::Instance().OnMouseMove(position); // which may be newer than the last frame
    return GameObjectManager::Instance().FindObject(TargetGameObjectManager::Instance().GetPickedObjectID());
}

void PickMode::Begin(GameCursor cursor, OnObject onObject)
{
    Cursor = cursor;
    Choose = std::move(onObject);
    PreUIMessage::Instance().Add(this);
}

bool PickMode::OnWindowMessage(uint32_t message, uintptr_t, intptr_t lParam)
{
    if (!TakenPress::IsPress(message))
    {
        return Press.Owns(message);
    }
    const OnObject choose = std::exchange(Choose, {}); // it may begin another one
    Press.Begin(message, bool(choose));
    // Another button, or a press over the GUI, ends the mode without choosing.
    if (choose && message == WM_LBUTTONDOWN && !UI::GUIManager::Instance().IsMouseOverGUI())
    {
        if (GameObject* object = FindObjectAt({LowWord(lParam), HighWord(lParam)}))
        {
            choose(*object);
        }
    }
    // True for each press that ended the mode, even one that hit nothing.
    return bool(choose);
}
