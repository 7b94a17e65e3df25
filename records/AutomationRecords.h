#pragma once

#include "records/Fields.h"

// How the player wants to fight while he does so automatically. The server keeps it, but for an energy item whose id is
// too long for the record: that one is chosen until he leaves the world.
struct AutoFightOptions
{
    static constexpr uint16_t Identifier = 26102;
    static constexpr size_t SkillCount = 4;
    static constexpr uint16_t FarthestRadius = 30;

    void Pass(auto& fields)
    {
        fields(UsesSkills, UsesEnergyItem, UsesIntervals, ReturnsToAnchor, EnergyThreshold,
               As::Between(Radius, 0, FarthestRadius));
        std::ranges::for_each(Skills, [&](uint16_t& skill) { fields(As::Skill(skill, {0})); });
        auto item = uint16_t(HasShortItem() ? EnergyItem : 0);
        fields(Intervals, As::Thing(item, {0}));
        EnergyItem = item;
    }
    bool HasShortItem() const { return EnergyItem <= UINT16_MAX; }
    bool operator==(const AutoFightOptions&) const = default;

    bool UsesSkills = false;     // besides the plain attack
    bool UsesEnergyItem = false; // when there is less than that
    bool UsesIntervals = true;   // each skill has a pause of its own
    bool ReturnsToAnchor = true; // else he begins anew wherever he is
    uint16_t EnergyThreshold = 0;
    uint16_t Radius = FarthestRadius;             // in which he looks for foes; 0 for the farthest
    std::array<uint16_t, SkillCount> Skills{};    // 0 for none
    std::array<uint16_t, SkillCount> Intervals{}; // milliseconds
    uint32_t EnergyItem = 0;                      // 0 for none
};

// He would like to fight automatically, or no longer, and what the server says to that.
struct AutoFightState
{
    static constexpr uint16_t Identifier = 26100;
    void Pass(auto& fields) { fields(IsRunning, Unused{1}); }

    bool IsRunning = false;
};

// The energy that a minute of it takes.
struct AutoFightCost
{
    static constexpr uint16_t Identifier = 26101;
    void Pass(auto& fields) { fields(Energy); }

    uint32_t Energy = 0;
};

// The number that a rule of the battle help watches, in the order of the records.
enum class BattleHelpSlot : uint8_t
{
    HP,
    MP,
    MoreHP, // this one and the next only as long as the service for them lasts
    MoreMP,
    Time, // nothing: it uses its thing again and again
    Pet
};
constexpr size_t BattleHelpSlotCount = 6;

// Uses that thing when there is less than so much of what it watches.
struct BattleHelpUnit
{
    static constexpr uint32_t MostPercent = 100;

    void Pass(auto& fields)
    {
        fields(IsEnabled, Unused{3}, Interval, As::Between(Percent, 0, MostPercent), As::Thing(Item, {0}));
    }
    bool operator==(const BattleHelpUnit&) const = default;

    bool IsEnabled = false;
    uint32_t Interval = 0; // milliseconds
    uint32_t Percent = 0;
    uint32_t Item = 0; // 0 for none
};
using BattleHelpUnits = std::array<BattleHelpUnit, BattleHelpSlotCount>;

// The player's rules, as he has chosen them and the server keeps them.
struct BattleHelpSettings
{
    static constexpr uint16_t Identifier = 29600;
    void Pass(auto& fields) { fields(Units); }

    BattleHelpUnits Units{};
};

// The service for two more rules begins, or ends.
struct BattleHelpService
{
    static constexpr uint16_t Identifier = 29602;
    void Pass(auto& fields) { fields(IsOn, Seconds); }

    uint32_t IsOn = 0; // 0 for no
    uint32_t Seconds = 0;
};

struct BattleHelpServiceRequest
{
    static constexpr uint16_t Identifier = 29601;
    void Pass(auto& fields) { fields(As::Slot(Ticket)); }

    uint32_t Ticket = 0; // a slot of the bag
};
