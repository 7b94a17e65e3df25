#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

// What other threads want of the window, done in that order on the thread that made the queue. Work owns what it
// uses: its caller may be gone before it runs.
class CallQueue
{
public:
    using Work = std::function<void()>;

    // `wake` is called when the first entry since the last Run() was added.
    explicit CallQueue(Work wake) : Wake(std::move(wake)) {}

    // Returns when the work is done, or at once with false when the queue is cancelled. On the owner's thread it is
    // done here.
    bool Call(Work work);
    void Post(Work work);

    // From now on nobody waits, and the work of those who did is left out. What was posted is still done.
    void Cancel();
    bool IsCancelled();

    // For the owner: does what waits by now. What is added meanwhile has its turn in the next call, or a thread that
    // adds without end would keep the owner for itself.
    void Run();

private:
    struct Entry
    {
        Work Do;
        std::shared_ptr<bool> Done; // null when nobody waits
    };

    void Add(Entry entry);

    const std::thread::id Owner = std::this_thread::get_id();
    const Work Wake;
    std::mutex Lock;
    std::condition_variable Changed;
    std::deque<Entry> Entries;
    bool Cancelled = false;
};
