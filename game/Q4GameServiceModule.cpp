/*
 * Connects the host with the game's own thread. Initialize prepares the settings, texts and window
 * and then starts the logic thread; window messages reach that thread through a shared queue.
 * Release stops the thread, waits a limited time and clears up only if it has ended.
 */
#include "game/Q4GameServiceModule.h"

#include "core/config/ClientConfig.h"
#include "game/Q4LogicThread.h"
#include "game/StateMachineManager.h"
#include "game/ThreadManager.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/Clock.h"
#include "platform/crash/CrashHandler.h"

namespace
{
constexpr uint64_t LongestStop = 5000;

// Polls until no thread is running. False means that time ran out and one may still be at work.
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
    InstallCrashHandler();
    ClientConfig& config = ClientConfig::Instance();
    config.Reload();
    MessageTextManager::Instance().LoadAll(config.GetLocalizationPath());
    // Must be set before the thread starts, whose Run asks for the window at once.
    GameWindow::Set(&window);
    return ThreadManager::Instance().Add(std::make_unique<Q4LogicThread>(Messages));
}

void Q4GameServiceModule::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    Messages->Push({message, wParam, lParam});
}

bool Q4GameServiceModule::Release()
{
    ThreadManager::Instance().StopAll();
    if (Window* window = GameWindow::Get())
    {
        window->CancelCalls(); // the logic thread must not wait for this one
    }
    bool ended = WaitForThreads();
    // A thread that still runs may be using these objects, so they are left in place when the wait
    // fails.
    if (ended)
    {
        ThreadManager::Destroy();
        StateMachineManager::Destroy();
        MessageTextManager::Destroy();
        ClientConfig::Destroy();
        GameWindow::Set(nullptr);
    }
    else
    {
        LogSys("the game did not end within %u ms", unsigned(LongestStop));
    }
    // The object must come from new, and the caller must not touch it after Release. From here on
    // only the local result is used.
    delete this;
    return ended;
}
