#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <array>
#include <cstddef>

// What may stand over heads, in the order of the player's file.
enum class HeadText
{
    PlayerName,
    PlayerGroup, // his team, or else his guild
    PlayerBar,
    DropName,
    NPCName,
    NPCTitle,
    MonsterBar,
    MonsterName,
    MonsterClass,
    PetName,
    PetBar,
    PetOwner
};
constexpr size_t HeadTextCount = 12;

// Which of it the player wants to see. What he has changed is kept in "HeadTextSet.dat" of his settings when it ends.
class HeadTextCfg final : public Singleton<HeadTextCfg>
{
public:
    HeadTextCfg();
    ~HeadTextCfg();

    bool GetFlag(HeadText text) const { return Flags[size_t(text)]; }
    void SetFlag(HeadText text, bool shown) { Flags[size_t(text)] = shown; }
    bool GetDefaultFlag(HeadText text) const { return Defaults[size_t(text)]; }
    void ResetToDefaults() { Flags = Defaults; }

private:
    std::array<bool, HeadTextCount> Defaults{}, Flags{}, Kept{};
};
