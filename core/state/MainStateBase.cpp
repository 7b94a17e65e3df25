#include "core/state/MainStateBase.h"

#include "core/message/DataStreamControlManager.h"
#include "core/state/StateMachineManager.h"
#include "Lib_Base/Inc/Output.h"

void MainStateBase::Enter()
{
    PrintLine("Enter %s", Title);
    ++EnterCount;
    SetUpLogic(EnterCount);
    SetUpWindows(EnterCount);
}

void MainStateBase::Exit()
{
    PrintLine("Exit %s", Title);
    TearDownWindows(EnterCount);
    TearDownLogic(EnterCount);
}

bool MainStateBase::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    return DataStreamControlManager::Instance().OnWindowMessage(message, wParam, lParam);
}

void MainStateBase::OnNetMessage(const NetMessage& message)
{
    DataStreamControlManager::Instance().OnNetMessage(message);
}

bool MainStateBase::SwitchTo(MainStateBase& target)
{
    if (Owner.GetCurrentState() != this || !SwitchAllowed || !target.SwitchAllowed)
    {
        return false;
    }
    Owner.SetState(&target);
    return true;
}
