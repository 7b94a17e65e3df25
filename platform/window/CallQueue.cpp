/*
 * Hands work from other threads to one owner through a list under Lock. Call() waits on Changed
 * until its entry's flag is set or the queue is cancelled; Post() goes on at once. Run() takes the
 * whole list and does it without holding the lock, so the work itself may add entries.
 */
#include "platform/window/CallQueue.h"

bool CallQueue::Call(Work work)
{
    if (std::this_thread::get_id() == Owner)
    {
        work();
        return true;
    }
    // Shared, because a cancelled caller leaves while the entry still has the flag.
    auto done = std::make_shared<bool>(false);
    Add({std::move(work), done});
    std::unique_lock lock(Lock);
    Changed.wait(lock, [&] { return Cancelled || *done; });
    return *done;
}

void CallQueue::Post(Work work)
{
    Add({std::move(work), nullptr});
}

void CallQueue::Cancel()
{
    std::scoped_lock lock(Lock);
    Cancelled = true;
    Changed.notify_all();
}

bool CallQueue::IsCancelled()
{
    std::scoped_lock lock(Lock);
    return Cancelled;
}

void CallQueue::Run()
{
    std::deque<Entry> present;
    {
        std::scoped_lock lock(Lock);
        present.swap(Entries);
    }
    for (const Entry& entry : present)
    {
        if (entry.Done && IsCancelled())
        {
            continue;
        }
        entry.Do();
        if (entry.Done)
        {
            std::scoped_lock lock(Lock);
            *entry.Done = true;
            Changed.notify_all();
        }
    }
}

void CallQueue::Add(Entry entry)
{
    bool first;
    {
        std::scoped_lock lock(Lock);
        first = Entries.empty();
        Entries.push_back(std::move(entry));
    }
    // Later entries need no wake, as Run() takes them all together.
    if (first)
    {
        Wake();
    }
}
