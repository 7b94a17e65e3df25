/*
 * Carries the life of a game state: it begins the managers in the state's list, calls them on each
 * tick and takes them down again on leaving. Enter fills Running from List, CallAll walks Running
 * in that order, and Exit goes through List backwards and empties Running. Window and net messages
 * don't walk Running but go to DataStreamControlManager, which therefore has to exist while a
 * state receives them. Derived states choose the list, and change state through SwitchTo, which
 * may refuse.
 */
#include "game/MainStateBase.h"

#include "core/message/AskPlayer.h"
#include "core/message/DataStreamControlManager.h"
#include "core/message/MessageBox.h"
#include "game/StateMachineManager.h"
#include "Lib_Base/Inc/Output.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "UILogic/window/LayoutWindow.h"

#include <ranges>

// Nobody calls it any more, though it still lives.
void ReleaseManager(GameManager& manager)
{
    // Release comes first and the unhooking after it, so a timer or question that the manager
    // still starts while releasing is removed as well.
    manager.Release();
    manager.StopListening();
    // The manager's base type doesn't tell which other interfaces it has, so each is asked for at
    // run time. A null result means that there is nothing of that kind to undo.
    if (auto* timer = dynamic_cast<ITimer*>(&manager))
    {
        // A timer left behind would later call an object that may have been destroyed.
        TimerManager::Instance().RemoveTimers(timer);
    }
    if (auto* sink = dynamic_cast<IMessageBoxEvent*>(&manager))
    {
        // The same holds for an open message box, whose answer would go to this manager.
        GetMessageBox().Forget(sink);
    }
    if (auto* window = dynamic_cast<LayoutWindow*>(&manager))
    {
        window->Leave();
    }
}

void MainStateBase::Enter()
{
    PrintLine("Enter %s", Title);
    for (const StateManager& manager : List)
    {
        // Running holds plain pointers and owns nothing; the entries of List begin and destroy the
        // objects.
        Running.push_back(&manager.Begin());
    }
    // Set-up waits until all managers of the list have begun, so one may look up another in its
    // SetUp even if that one stands further down.
    CallAll(&GameManager::SetUp);
}

void MainStateBase::Exit()
{
    PrintLine("Exit %s", Title);
    WithdrawQuestion();
    // The reverse order lets a manager release itself while those listed before it, on which it
    // may rely, are still unreleased.
    for (const StateManager& manager : List | std::views::reverse)
    {
        manager.Release();
    }
    // Destruction is a second pass, so that a Release can still reach a manager that was released
    // before it. With the list A, B the order is release B, release A, destroy B, destroy A.
    for (const StateManager& manager : List | std::views::reverse)
    {
        manager.Destroy();
    }
    // The pointers are stale from here on. Without this the next Enter would add the new managers
    // behind them, and CallAll would call the old ones.
    Running.clear();
}

void MainStateBase::Update()
{
    CallAll(&GameManager::Update);
    // A second round and not a part of the first: with A and B the calls are A.Update, B.Update,
    // A.EndUpdate, B.EndUpdate, so EndUpdate sees what all managers did in their Update.
    CallAll(&GameManager::EndUpdate);
}

void MainStateBase::SlowTick()
{
    CallAll(&GameManager::SlowTick);
}

void MainStateBase::Step()
{
    CallAll(&GameManager::Step);
}

// Takes the member function as a parameter so that the different ticks share one loop and one
// order. The call is virtual where the function is, so each manager's own override runs.
void MainStateBase::CallAll(void (GameManager::*function)())
{
    for (GameManager* manager : Running)
    {
        (manager->*function)();
    }
}

bool MainStateBase::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    // The answer is handed back unchanged, so the caller learns what the managers' side made of
    // the message.
    return DataStreamControlManager::Instance().OnWindowMessage(message, wParam, lParam);
}

void MainStateBase::OnNetMessage(const NetMessage& message)
{
    // The message is captured by reference, which is enough as long as HoldState runs the action
    // before it returns; an action kept for later would need a copy.
    Owner.HoldState([&] { DataStreamControlManager::Instance().OnNetMessage(message); });
}

bool MainStateBase::SwitchTo(MainStateBase& target)
{
    // A state that is no longer the current one can't switch, so a late call from it doesn't
    // override a change already made. Both this state and the target must allow switching, and a
    // refusal changes nothing.
    if (Owner.GetCurrentState() != this || !SwitchAllowed || !target.SwitchAllowed)
    {
        return false;
    }
    Owner.SetState(&target);
    // True tells that the change was handed to the owner, for callers that have more to do in that
    // case.
    return true;
}
