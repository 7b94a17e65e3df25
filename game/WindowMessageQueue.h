/*
 * Guards a deque with one mutex, which Push() and Pop() hold only while they move one message, so
 * neither side waits while the other handles one. Pop() does not wait for a message: an empty
 * queue gives nullopt.
 */
#pragma once

#include <cstdint>
#include <deque>
#include <mutex>
#include <optional>

struct ModuleWindowMessage
{
    uint32_t Message;
    uintptr_t WParam;
    intptr_t LParam;
};

// Brings window messages from the host's thread to the logic thread, in order.
class WindowMessageQueue
{
public:
    void Push(const ModuleWindowMessage& message)
    {
        std::lock_guard lock(Mutex);
        Messages.push_back(message);
    }

    std::optional<ModuleWindowMessage> Pop()
    {
        std::lock_guard lock(Mutex);
        if (Messages.empty())
        {
            return std::nullopt;
        }
        ModuleWindowMessage message = Messages.front();
        Messages.pop_front();
        return message;
    }

private:
    std::mutex Mutex;
    std::deque<ModuleWindowMessage> Messages;
};
