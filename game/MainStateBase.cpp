#include "game/MainStateBase.h"

#include "core/message/AskPlayer.h"
#include "core/message/DataStreamControlManager.h"
#include "game/StateMachineManager.h"
#include "Lib_Base/Inc/Output.h"

MainStateBase::MainStateBase(StateMachineManager& owner, const char* title, const StateOrder& order)
    : Owner(owner), Title(title), Calls(order)
{
}

void MainStateBase::Enter()
{
    PrintLine("Enter %s", Title);
    for (const ManagerCall& call : Calls.Enter)
    {
        call.Who->Run(Phase::Begin);
    }
    Run(Calls.Enter);
}

void MainStateBase::Exit()
{
    PrintLine("Exit %s", Title);
    WithdrawQuestion();
    Run(Calls.Exit);
}

void MainStateBase::Run(const ManagerCalls& calls)
{
    for (const ManagerCall& call : calls)
    {
        call.Who->Run(call.What);
    }
}

bool MainStateBase::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    return DataStreamControlManager::Instance().OnWindowMessage(message, wParam, lParam);
}

void MainStateBase::OnNetMessage(const NetMessage& message)
{
    Owner.HoldState([&] { DataStreamControlManager::Instance().OnNetMessage(message); });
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
