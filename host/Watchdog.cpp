/*
 * Ends the process from a thread of its own once a deadline has passed. The other threads move the
 * deadline under Lock: a frame puts it off until the end is requested, and a request draws it
 * nearer. Only the latter wakes the thread, as it looks at the deadline again anyway when the old
 * one is over.
 */
#include "host/Watchdog.h"

#include <cstring>
#include <poll.h>
#include <unistd.h>

using namespace std::chrono;

Watchdog::Watchdog(seconds patience, bool withoutPlayer) : Patience(patience), WithoutPlayer(withoutPlayer)
{
    OnFrame();
    Thread = std::thread(&Watchdog::Watch, this);
}

Watchdog::~Watchdog()
{
    {
        std::scoped_lock lock(Lock);
        Done = true;
    }
    Changed.notify_one();
    Thread.join();
}

void Watchdog::OnFrame()
{
    std::scoped_lock lock(Lock);
    if (!Ending)
    {
        Deadline = WithoutPlayer ? steady_clock::now() + minutes(1) : Time::max();
    }
}

void Watchdog::OnCloseRequest()
{
    std::scoped_lock lock(Lock);
    // The earlier deadline wins, so asking again gains no time: with a patience of 5 seconds, a
    // second request after 3 leaves 2.
    Deadline = std::min(Deadline, steady_clock::now() + Patience);
    Changed.notify_one();
}

void Watchdog::OnEndRequest()
{
    {
        // The block gives the lock back before OnCloseRequest takes it; a std::mutex can't be
        // locked twice by one thread.
        std::scoped_lock lock(Lock);
        Ending = true;
    }
    OnCloseRequest();
}

void Watchdog::GiveUp(const char* reason)
{
    // A hanging thread may hold the locks of the standard streams, and it may hang because nobody reads them.
    pollfd output = {STDERR_FILENO, POLLOUT, 0};
    for (const char* part : {"the game was given up: ", reason, "\n"})
    {
        if (poll(&output, 1, 0) == 1)
        {
            [[maybe_unused]] ssize_t written = write(STDERR_FILENO, part, strlen(part));
        }
    }
    _exit(ExitStatus);
}

void Watchdog::Watch()
{
    std::unique_lock lock(Lock);
    while (!Done && steady_clock::now() < Deadline)
    {
        // A copy, since waiting releases the lock and Deadline may change meanwhile.
        Time until = Deadline;
        Changed.wait_until(lock, until);
    }
    if (!Done)
    {
        GiveUp("it neither shows frames nor ends");
    }
}
