/*
 * Lets the player watch his own flight, with the interface hidden and nearly all input swallowed.
 * Enter sets up the camera, remembers where he stood and starts the AutoFly, which SlowTick and
 * Step then drive. When the flight is over, SlowTick hands control back to the user and returns
 * him to where he set off. Leave undoes the changes to camera and interface, also when a message
 * from the server ends the flight early.
 */
#include "logic/prologue/AutoControlFly.h"

#include "core/message/DataStreamControlManager.h"
#include "core/message/MessageBox.h"
#include "core/message/MessageSubject.h"
#include "gui/widget/GUIManager.h"
#include "logic/world/control/CameraManager.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/WindowMessages.h"
#include "Show/GraphicsManager.h"

namespace
{
bool IsInput(uint32_t message)
{
    // The range goes by number, from 0x0100 to 0x020A, so it also takes in messages between those
    // of keyboard and mouse, such as WM_TIMER.
    return (message >= WM_KEYDOWN && message <= WM_MOUSEWHEEL) || message == WM_IME_CHAR;
}
}

AutoControlFly::AutoControlFly()
    : ScriptedControl("AutoControlFly", &DataStreamControlManager::Instance().GetUserControl())
{
}

void AutoControlFly::Enter()
{
    constexpr float height = 5;
    ScriptedControl::Enter();
    CameraManager::Instance().SetExtraTargetHeight(height);
    CameraManager::Instance().FollowFacing(true);
    TargetGameObjectManager::Instance().ClearTarget(); // nothing marks anybody on the ground
    // Must be read before the flight starts, since that moves him.
    Departure = GetMainPlayer().GetPosition();
    Flight.Start();
}

void AutoControlFly::Leave()
{
    Flight.Stop();
    CameraManager::Instance().SetExtraTargetHeight(0);
    CameraManager::Instance().FollowFacing(false);
    UI::GUIManager::Instance().SetVisible(true);
    ScriptedControl::Leave();
}

// Nothing lies over the land but a question.
void AutoControlFly::Update()
{
    // Set anew at each update, so the interface appears with a modal box and vanishes again when
    // it is closed.
    UI::GUIManager::Instance().SetVisible(GetMessageBox().IsModal());
}

void AutoControlFly::SlowTick()
{
    Flight.SlowTick();
    if (Flight.IsRunning())
    {
        return;
    }
    // This comes before the check below because it also delivers a placement that has waited. If a
    // change of map is under way after that, Departure belongs to the old map and must not be
    // applied.
    GoOn(DataStreamControlManager::Instance().GetUserControl());
    if (!MapManager::Instance().IsChangingMap())
    {
        GetMainPlayer().SetPosition(Departure); // the server does not know that he has flown
    }
}

bool AutoControlFly::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    switch (message)
    {
    case WM_RBUTTONDOWN: GraphicsManager::Instance().GetCamera().StartCameraDrag(); return true;
    case WM_MOUSEWHEEL: return CameraManager::Instance().OnWindowMessage(message, wParam, lParam);
    default: return IsInput(message) || MessageSubject::Instance().PostWindowMessage(message, wParam, lParam);
    }
}
