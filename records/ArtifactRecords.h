/*
 * Lays out the messages about the player's artifact, its holes and the souls in them. Each Pass
 * lists the fields in the order in which they travel, so moving one changes the format. Notices
 * carry the state, whole or for one hole; wishes to inlay, remove or raise share their numbers,
 * 28602 to 28604, with their answers, so only the direction tells the two apart.
 */
#pragma once

#include "records/ThingPlace.h"

// A hole of the player's artifact.
struct ArtifactHole
{
    void Pass(auto& fields) { fields(IsOpen, Unused{1}, Level, Soul, SoulValue); }

    bool IsOpen = false;
    uint16_t Level = 0;
    uint32_t Soul = 0; // the thing in it; 0 for none
    uint32_t SoulValue = 0;
};
// Part of the format as well as a limit: ArtifactNotice has exactly this many holes and no count,
// and the requests below derive their highest index, 6, from it.
constexpr size_t ArtifactHoleCount = 7;
using ArtifactHoles = std::array<ArtifactHole, ArtifactHoleCount>;

struct ArtifactNotice
{
    static constexpr uint16_t Identifier = 28600;
    void Pass(auto& fields) { fields(Holes); }

    ArtifactHoles Holes{};
};

struct ArtifactHoleChange
{
    static constexpr uint16_t Identifier = 28601;
    void Pass(auto& fields) { fields(Index, Unused{2}, Hole); }

    uint16_t Index = 0;
    ArtifactHole Hole{};
};

// All that his artifact gives the player, and a number that says how strong it is.
constexpr size_t SoulGainCount = 9;
// The nine values have neither names nor a count in the message, so their position alone tells
// which is which.
struct ArtifactGains
{
    static constexpr uint16_t Identifier = 28607;
    void Pass(auto& fields) { fields(Values); }

    std::array<uint32_t, SoulGainCount> Values{};
};
struct ArtifactPower
{
    static constexpr uint16_t Identifier = 28608;
    void Pass(auto& fields) { fields(Value); }

    uint32_t Value = 0;
};

// A soul comes beside its player, changes or leaves.
struct CompanionNotice
{
    // One layout serves all three cases: a soul of 0 says that the owner has none beside him now.
    static constexpr uint16_t Identifier = 28605;
    void Pass(auto& fields) { fields(Owner, Soul, Level); }

    uint32_t Owner = 0;
    uint32_t Soul = 0, Level = 0; // 0 for none
};

struct CompanionSkill
{
    static constexpr uint16_t Identifier = 28606;
    void Pass(auto& fields) { fields(Owner, Skill, Level, Unused{1}); }

    uint32_t Owner = 0;
    uint16_t Skill = 0;
    uint8_t Level = 0;
};

// The answers to wishes about souls and holes. They name what has lain ready for the work.
struct SoulInlaid
{
    static constexpr uint16_t Identifier = 28602;
    // IsDone fills the byte that the two other answers leave unused, so Hole has the same place in
    // all three.
    void Pass(auto& fields) { fields(IsTold, IsDone, Hole, Soul, Aid); }

    bool IsTold = false, IsDone = false;
    uint16_t Hole = 0;
    ThingPlace Soul{}, Aid{};
};

struct SoulRemoved
{
    static constexpr uint16_t Identifier = 28603;
    // HasAid tells whether Aid means anything; the place is in the message either way, which keeps
    // its length the same.
    void Pass(auto& fields) { fields(IsTold, Unused{1}, Hole, HasAid, Aid, Unused{1}); }

    bool IsTold = false;
    uint16_t Hole = 0;
    bool HasAid = false; // without it, the soul is lost
    ThingPlace Aid{};
};

struct HoleRaised
{
    static constexpr uint16_t Identifier = 28604;
    void Pass(auto& fields) { fields(IsTold, Unused{1}, Hole, Stone, Unused{2}); }

    bool IsTold = false;
    uint16_t Hole = 0;
    ThingPlace Stone{};
};

struct InlaySoulRequest
{
    static constexpr uint16_t Identifier = 28602;
    void Pass(auto& fields)
    {
        // Holes count from 0, so 6 is the last that passes and 7 does not. The aid may also be in
        // container 0, which is not among those for the soul.
        fields(Unused{2}, As::Between(Hole, 0, ArtifactHoleCount - 1), As::PlaceIn{Soul, {1, 2}},
               As::PlaceIn{Aid, {0, 1, 2}}, As::Npc(Npc));
    }

    uint16_t Hole = 0;
    ThingPlace Soul{}, Aid{};
    uint32_t Npc = 0;
};

struct RemoveSoulRequest
{
    static constexpr uint16_t Identifier = 28603;
    void Pass(auto& fields)
    {
        // Aid is passed even if HasAid is false, so its container has to be one of these three in
        // that case too.
        fields(Unused{2}, As::Between(Hole, 0, ArtifactHoleCount - 1), HasAid, As::PlaceIn{Aid, {0, 1, 2}}, Unused{1},
               As::Npc(Npc));
    }

    uint16_t Hole = 0;
    bool HasAid = false;
    ThingPlace Aid{};
    uint32_t Npc = 0;
};

struct RaiseHoleRequest
{
    static constexpr uint16_t Identifier = 28604;
    void Pass(auto& fields)
    {
        // The stone has no flag like HasAid and its list lacks 0: it must lie in container 1 or 2.
        fields(Unused{2}, As::Between(Hole, 0, ArtifactHoleCount - 1), As::PlaceIn{Stone, {1, 2}}, Unused{2},
               As::Npc(Npc));
    }

    uint16_t Hole = 0;
    ThingPlace Stone{};
    uint32_t Npc = 0;
};
