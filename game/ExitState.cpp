/*
 * Starts the end of the game on entry: the threads are told to stop first, then the window gets
 * its closing message.
 */
#include "game/ExitState.h"

#include "game/ThreadManager.h"
#include "platform/Window.h"
#include "platform/WindowMessages.h"

void ExitState::Enter()
{
    MainStateBase::Enter();
    ThreadManager::Instance().StopAll();
    // Without a window there is nobody to tell, and stopping the threads is all that happens.
    if (Window* window = GameWindow::Get())
    {
        // The message is posted after StopAll has been called, so the host can't hear of the end
        // before the threads have been asked to stop.
        window->Post(WM_DESTROY, 0, 0);
    }
}
