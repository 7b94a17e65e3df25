/*
 * Turns a state's order into lists of calls once, in the constructor, and runs them as the state
 * is entered, ticked and left. Logic is set up before windows and ended after them. Messages
 * bypass the lists and go to the data-stream control.
 */
#include "core/state/MainStateBase.h"

#include "core/message/DataStreamControlManager.h"
#include "core/state/StateMachineManager.h"
#include "Lib_Base/Inc/Output.h"

MainStateBase::MainStateBase(StateMachineManager& owner, const char* title, const StateOrder& order)
    : Owner(owner), Title(title), LogicToSetUp(FindCalls(order.SetUpLogic, {Phase::SetUp})),
      WindowsToSetUp(FindCalls(order.SetUpWindows, {Phase::SetUp})), ToUpdate(FindCalls(order.Update, {Phase::Update})),
      ToTick(FindCalls(order.SlowTick, {Phase::SlowTick})), ToStep(FindCalls(order.Step, {Phase::Step})),
      WindowsToEnd(FindCalls(order.TearDownWindows, {Phase::Release, Phase::Destroy})),
      LogicToEnd(FindCalls(order.TearDownLogic, {Phase::Release, Phase::Destroy}))
{
}

void MainStateBase::Enter()
{
    PrintLine("Enter %s", Title);
    // The first entry counts as 1; managers with SetUp(enterCount) get this number.
    ++EnterCount;
    Call(LogicToSetUp);
    Call(WindowsToSetUp);
}

void MainStateBase::Exit()
{
    PrintLine("Exit %s", Title);
    Call(WindowsToEnd);
    Call(LogicToEnd);
}

void MainStateBase::Call(const Calls& calls)
{
    for (ManagerCall call : calls)
    {
        // Asked before each call, because the previous one may have switched the state. The owner
        // must therefore keep this state current while Enter() and Exit() run, or their lists are
        // skipped.
        if (Owner.GetCurrentState() != this)
        {
            return;
        }
        call(EnterCount);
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
