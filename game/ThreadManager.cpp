/*
 * Stores each thread before starting it, so one whose start fails stays in the list and StopAll()
 * reaches it too.
 */
#include "game/ThreadManager.h"

#include <algorithm>

bool ThreadManager::Add(std::unique_ptr<IQ4Thread> thread)
{
    return Threads.emplace_back(std::move(thread))->Start();
}

void ThreadManager::StopAll()
{
    for (auto& thread : Threads)
    {
        thread->Stop();
    }
}

size_t ThreadManager::CountRunning() const
{
    return std::ranges::count_if(Threads, &IQ4Thread::IsRunning, &std::unique_ptr<IQ4Thread>::operator*);
}
