/*
 * Passes wishes and news between two threads, with one lock for all of its fields. Each side
 * leaves its messages in a list, and the other takes the whole list at once, so neither holds the
 * lock while it works on them.
 */
#include "MapLoader/PackBoard.h"

#include <utility>

void PackBoard::Wish(PackWish wish)
{
    std::scoped_lock guard(Lock);
    Wishes.push_back(std::move(wish));
    // Already here, not when the other thread takes the wish: an AwaitIdle right behind it would
    // otherwise return at once.
    Idle = false;
}

std::vector<PackWish> PackBoard::TakeWishes()
{
    std::scoped_lock guard(Lock);
    return std::exchange(Wishes, {});
}

void PackBoard::Tell(PackNews news)
{
    std::scoped_lock guard(Lock);
    News.push_back(std::move(news));
}

std::vector<PackNews> PackBoard::TakeNews()
{
    std::scoped_lock guard(Lock);
    return std::exchange(News, {});
}

bool PackBoard::IsLacking(PackKind kind, const std::string& pack)
{
    std::scoped_lock guard(Lock);
    return Lacking[size_t(kind)].contains(pack);
}

void PackBoard::SetLacking(PackKind kind, std::set<std::string> packs)
{
    std::scoped_lock guard(Lock);
    Lacking[size_t(kind)] = std::move(packs);
}

void PackBoard::SetWhole(PackKind kind, const std::string& pack)
{
    std::scoped_lock guard(Lock);
    Lacking[size_t(kind)].erase(pack);
}

void PackBoard::SetIdle(bool idle)
{
    std::scoped_lock guard(Lock);
    // A wish may have come in since the thread last looked; then it is not idle, whatever it says.
    Idle = idle && Wishes.empty();
    if (Idle)
    {
        Changed.notify_all();
    }
}

void PackBoard::AwaitIdle()
{
    std::unique_lock guard(Lock);
    Changed.wait(guard, [this] { return Idle; });
}
