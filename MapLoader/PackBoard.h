#pragma once

#include "MapLoader/PackKind.h"

#include <array>
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <set>
#include <string>
#include <vector>

struct PackWish
{
    PackKind Kind;
    std::string Pack;
    Haste How;
};

struct PackNews
{
    enum Event
    {
        Progress,
        Unpacking,
        Whole,
        Failed
    };
    PackKind Kind;
    std::string Pack;
    Event What;
    uint32_t Percent = 0;
};

// What the game and its download thread tell each other. Names of packs are in lower case. Safe on both threads.
class PackBoard
{
public:
    // The game
    void Wish(PackWish wish);
    std::vector<PackNews> TakeNews();
    bool IsLacking(PackKind kind, const std::string& pack);
    void AwaitIdle();

    // Its thread
    std::vector<PackWish> TakeWishes();
    void Tell(PackNews news);
    void SetLacking(PackKind kind, std::set<std::string> packs);
    void SetWhole(PackKind kind, const std::string& pack);
    // Unless there are new wishes.
    void SetIdle(bool idle);

    // Models of people have been shown: others do not take their place before the next start.
    std::atomic<bool> IsRolePackUsed = false;

private:
    std::mutex Lock;
    std::condition_variable Changed;
    std::vector<PackWish> Wishes;
    std::vector<PackNews> News;
    std::array<std::set<std::string>, PackKindCount> Lacking;
    bool Idle = true;
};
