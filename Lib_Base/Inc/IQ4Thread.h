#pragma once

#include <atomic>
#include <thread>

// A thread of the game. It looks at the stop request after each of its turns, and may be started again once it has
// ended. Started and destroyed on one thread; the rest is safe on all.
class IQ4Thread
{
public:
    IQ4Thread() = default;
    IQ4Thread(const IQ4Thread&) = delete;
    IQ4Thread& operator=(const IQ4Thread&) = delete;

    // Only once it has ended.
    virtual ~IQ4Thread() { Join(); }

    // False when it runs already or the system gives no thread.
    bool Start();

    // Does not wait. False when it does not run.
    bool Stop();

    bool IsRunning() const { return Running; }

protected:
    virtual void Run() = 0;
    bool IsStopRequested() const { return StopRequested; }
    // Waits for its end; for who ends before this.
    void Join();

private:
    std::atomic<bool> Running = false;
    std::atomic<bool> StopRequested = false;
    std::thread Thread;
};
