#pragma once

#include "game/WindowMessageQueue.h"
#include "Lib_Base/Inc/IQ4Thread.h"

#include <memory>

// Runs the whole game in the window that is set, from its start to its end.
class Q4LogicThread : public IQ4Thread
{
public:
    explicit Q4LogicThread(std::shared_ptr<WindowMessageQueue> messages) : Messages(std::move(messages)) {}

    // One turn: a window message, or a frame when none waits.
    void LogicTick();

protected:
    void Run() override;

private:
    std::shared_ptr<WindowMessageQueue> Messages;
};
