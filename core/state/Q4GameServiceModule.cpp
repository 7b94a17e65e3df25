/*
 * Links the host's window with the logic thread that runs the game. Initialize() starts that
 * thread, OnWindowMessage() queues messages for it and handles the cursor itself, and Release()
 * stops it and deletes the module.
 */
#include "core/state/Q4GameServiceModule.h"

#include "core/config/ClientConfig.h"
#include "core/state/Q4LogicThread.h"
#include "core/state/StateMachineManager.h"
#include "core/state/ThreadManager.h"
#include "Lib_Base/Inc/Log.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"

namespace
{
constexpr uint64_t LongestStop = 5000;

bool WaitForThreads()
{
    uint64_t start = Clock::Milliseconds();
    while (ThreadManager::Instance().CountRunning() > 0)
    {
        if (Clock::Milliseconds() - start > LongestStop)
        {
            return false;
        }
        Clock::Sleep(1);
    }
    return true;
}
}

bool Q4GameServiceModule::SetParameter(const char16_t* key, const char16_t* value)
{
    return ClientConfig::Instance().SetParameter(key, value);
}

bool Q4GameServiceModule::Initialize(Window& window)
{
    Window::Point size = window.ClientSize();
    ClientConfig::Instance().Reload();
    // Set after Reload(), so the client area decides the size.
    ClientConfig::Instance().SetScreenSize(size.X, size.Y);
    GameWindow::Set(&window);
    // Comes last, as the thread may use the settings and the window at once.
    return ThreadManager::Instance().Add(std::make_unique<Q4LogicThread>(window, Messages));
}

void Q4GameServiceModule::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    Messages->Push({message, wParam, lParam});
    Window* window = GameWindow::Get();
    if (!window)
    {
        return;
    }
    if (message == WM_RBUTTONDOWN)
    {
        OnRightButtonDown(*window);
    }
    else if (RightButtonDownPos)
    {
        OnCapturedMessage(*window, message);
    }
}

// The mouse turns the view as long as the right button is down, so the cursor is hidden and comes back where it was.
void Q4GameServiceModule::OnRightButtonDown(Window& window)
{
    // Taken before the mouse is captured. That it has a value also marks that the button is down.
    RightButtonDownPos = window.CursorPosition();
    window.CaptureMouse(true);
    window.ShowCursor(false);
}

void Q4GameServiceModule::OnCapturedMessage(Window& window, uint32_t message)
{
    switch (message)
    {
    case WM_LBUTTONDOWN:
    case WM_LBUTTONUP:
        window.ShowCursor(true); // the mouse stays captured
        break;
    case WM_RBUTTONUP:
        window.CaptureMouse(false);
        // Moved while still hidden, so the cursor does not show up elsewhere first.
        window.MoveCursor(*RightButtonDownPos);
        window.ShowCursor(true);
        RightButtonDownPos.reset();
        break;
    case WM_KILLFOCUS: // the button may come up in another window
        window.CaptureMouse(false);
        window.ShowCursor(true);
        RightButtonDownPos.reset();
        break;
    }
}

bool Q4GameServiceModule::Release()
{
    // Stop, free from waiting, then wait, in that order: a wait before CancelCalls() could last
    // until the limit.
    ThreadManager::Instance().StopAll();
    if (Window* window = GameWindow::Get())
    {
        window->CancelCalls(); // the logic thread must not wait for this one
    }
    bool ended = WaitForThreads();
    if (ended)
    {
        // Destroyed once no thread runs that could use them. After a timeout they are left alone,
        // as the hung thread may still do so.
        ThreadManager::Destroy();
        StateMachineManager::Destroy();
        ClientConfig::Destroy();
        GameWindow::Set(nullptr);
    }
    else
    {
        LogSys("the game did not end within %u ms", unsigned(LongestStop));
    }
    // The module must come from new, and no member may be touched after this line; the result is a
    // local.
    delete this;
    return ended;
}
