#include "logic/prologue/AutoControlFly.h"

#include "core/message/DataStreamControlManager.h"
#include "gui/input/ShowLevelMessage.h"
#include "logic/automation/AutoFightLogic.h"
#include "logic/world/CameraManager.h"
#include "platform/WindowMessages.h"

void AutoControlFly::Enter()
{
    constexpr float height = 5;
    ScriptedControl::Enter();
    AutoFightLogic::Instance().Stop();
    CameraManager::Instance().SetExtraTargetHeight(height);
    Flight.Start();
}

void AutoControlFly::Leave()
{
    Flight.Stop();
    CameraManager::Instance().SetExtraTargetHeight(0);
    ScriptedControl::Leave();
}

void AutoControlFly::SlowTick()
{
    Flight.SlowTick();
    if (!Flight.IsRunning())
    {
        GoOn(DataStreamControlManager::Instance().GetUserControl());
    }
}

bool AutoControlFly::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    switch (message)
    {
    case WM_RBUTTONDOWN:
    case WM_RBUTTONUP: return ShowLevelMessage::Instance().OnWindowMessage(message, wParam, lParam);
    case WM_MOUSEWHEEL: return CameraManager::Instance().OnWindowMessage(message, wParam, lParam);
    default: return false;
    }
}
