/*
 * The life of the game on its own thread: start the state machine, take turns until a stop is
 * requested, then shut it down.
 */
#include "game/Q4LogicThread.h"

#include "game/StateMachineManager.h"
#include "platform/Clock.h"
#include "platform/Window.h"

namespace
{
// Where a game begins whose clock moves with its frames, so that each run is the same.
constexpr uint64_t FirstMillisecond = 1;
constexpr int64_t FirstCalendarSecond = 946'684'800; // 2000-01-01
}

void Q4LogicThread::Run()
{
    // Comes before the first use of StateMachineManager, whose constructor reads the clock.
    if (GameWindow::Get()->FrameMilliseconds() != 0)
    {
        Clock::SetByHand(FirstMillisecond, FirstCalendarSecond);
    }
    auto& machine = StateMachineManager::Instance();
    machine.StartUp();
    while (!IsStopRequested())
    {
        LogicTick();
    }
    if (machine.GetCurrentState() == &machine.GetMainState())
    {
        machine.RequestExit();
    }
    machine.Shutdown();
}

void Q4LogicThread::LogicTick()
{
    auto& machine = StateMachineManager::Instance();
    // One message per turn, so no frame runs until the queue is empty.
    if (auto message = Messages->Pop())
    {
        machine.OnMessage(message->Message, message->WParam, message->LParam);
        return;
    }
    machine.Frame();
    if (uint32_t frameTime = GameWindow::Get()->FrameMilliseconds())
    {
        Clock::Advance(frameTime);
    }
    else
    {
        Clock::Sleep(1);
    }
}
