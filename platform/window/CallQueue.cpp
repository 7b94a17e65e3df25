#include "platform/window/CallQueue.h"

void CallQueue::Call(Work work)
{
    if (std::this_thread::get_id() == Owner)
    {
        work();
        return;
    }
    auto done = std::make_shared<bool>(false);
    Add({std::move(work), done});
    std::unique_lock lock(Lock);
    Changed.wait(lock, [&] { return Cancelled || *done; });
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
    while (auto entry = Take())
    {
        entry->Do();
        if (entry->Done)
        {
            std::scoped_lock lock(Lock);
            *entry->Done = true;
            Changed.notify_all();
        }
    }
}

void CallQueue::Add(Entry entry)
{
    {
        std::scoped_lock lock(Lock);
        Entries.push_back(std::move(entry));
    }
    Wake();
}

std::optional<CallQueue::Entry> CallQueue::Take()
{
    std::scoped_lock lock(Lock);
    while (!Entries.empty())
    {
        Entry entry = std::move(Entries.front());
        Entries.pop_front();
        if (!Cancelled || !entry.Done)
        {
            return entry;
        }
    }
    return std::nullopt;
}
