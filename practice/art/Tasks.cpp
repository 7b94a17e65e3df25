/*
 * Four threads draw indices from one shared counter until the tasks run out.
 */
#include "practice/art/Tasks.h"

#include <atomic>
#include <future>

void DoAll(const Tasks& tasks)
{
    constexpr int threads = 4; // others build at the same time
    std::atomic<size_t> next = 0;
    auto work = [&]
    {
        for (size_t i = next++; i < tasks.size(); i = next++)
        {
            tasks[i]();
        }
    };
    std::vector<std::future<void>> workers;
    for (int i = 0; i < threads; ++i)
    {
        workers.push_back(std::async(std::launch::async, work));
    }
    for (std::future<void>& worker : workers)
    {
        // Rethrows what a task threw; the other futures then wait in their destructors, before the
        // counter goes.
        worker.get();
    }
}
