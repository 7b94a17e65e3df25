#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <vector>

// What an activity holds to block others. Each activity makes one and keeps it.
class BehaviorMutexKey
{
public:
    BehaviorMutexKey() : Id(++LastId) {}
    bool operator==(const BehaviorMutexKey&) const = default;

private:
    static inline uint32_t LastId = 0;
    uint32_t Id;
};

// The keys that block one action. It may proceed only while the list is empty.
class BehaviorMutexList
{
public:
    // False when the key is there already.
    bool Add(BehaviorMutexKey key)
    {
        if (Contains(key))
        {
            return false;
        }
        Keys.push_back(key);
        return true;
    }

    // False when the key was not there.
    bool Remove(BehaviorMutexKey key) { return std::erase(Keys, key) != 0; }
    bool Contains(BehaviorMutexKey key) const { return std::find(Keys.begin(), Keys.end(), key) != Keys.end(); }
    bool IsEmpty() const { return Keys.empty(); }

private:
    std::vector<BehaviorMutexKey> Keys;
};

enum class GuardedAction
{
    Walk,
    UseSkill,
    CommandPet,
    PickNPC,
    PickPet, // one's own and those of others
    PickDrop,
    PickMonster, // bosses, too
    UseItem,
    OpenStall,
    AutoFight,
    FollowTeam,
    Count
};

// Which activities of the player exclude each other: who follows a team leader may not open a stall, and so on.
class BehaviorMutexRegistry : public Singleton<BehaviorMutexRegistry>
{
public:
    BehaviorMutexList& GetList(GuardedAction action) { return Lists[size_t(action)]; }

private:
    std::array<BehaviorMutexList, size_t(GuardedAction::Count)> Lists;
};
