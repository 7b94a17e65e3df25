#pragma once

#include "platform/HelperProcess.h"
#include "platform/window/page/PageMessages.h"

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

// A page at work, in a program of its own: neither the library that runs its script nor the one that lays it out can be
// stopped from outside. That program gives each answer one second of the processor, and ends beyond it.
class PageProcess
{
public:
    // `wake` is called on another thread when there is something to take.
    explicit PageProcess(std::function<void()> wake);
    ~PageProcess();
    PageProcess(const PageProcess&) = delete;
    PageProcess& operator=(const PageProcess&) = delete;

    // Returns at once; what comes while the page is busy waits.
    void Tell(PageEvent event);

    // What the page has answered since the last call, as one answer.
    std::optional<PageAnswer> Take();

    // It crashed or worked for too long.
    bool HasEnded();
    // Has answered all, and that was taken.
    bool IsIdle();

private:
    void Serve();
    void Keep(std::optional<PageAnswer> answer, bool isByHand);

    const std::function<void()> Wake;
    HelperProcess Program{"page-viewer", 10};
    std::mutex Lock;
    std::condition_variable Changed;
    std::vector<PageEvent> Waiting;
    std::optional<PageAnswer> Answer;
    bool Busy = false, Ended = false, Leaving = false;
    std::thread Thread; // the last: it uses all others
};
