#pragma once

#include "core/state/IQ4Thread.h"
#include "core/state/WindowMessageQueue.h"
#include "platform/Window.h"

#include <memory>

// Runs the whole game, from its start to its end.
class Q4LogicThread : public IQ4Thread
{
public:
    Q4LogicThread(Window& window, std::shared_ptr<WindowMessageQueue> messages)
        : HostWindow(window), Messages(std::move(messages))
    {
    }

    // One turn: a window message, or a frame when none waits.
    void LogicTick();

protected:
    void Run() override;

private:
    Window& HostWindow;
    std::shared_ptr<WindowMessageQueue> Messages;
};
