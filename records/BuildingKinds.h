#pragma once

#include <compare>
#include <cstdint>

// What stands in a guild's village, as records and tables name it. Shrines follow from the first one on.
enum class BuildingKind : uint8_t
{
    None = 0,
    Hall = 1,
    QuestBoard,
    Embassy,
    TrainingGround,
    WarDrum,
    Storage,
    Wood = 30,
    Ore,
    Crystal,
    Food,
    FirstShrine = 101
};
// Of these there is one at most.
constexpr bool IsSingle(BuildingKind kind)
{
    return kind <= BuildingKind::Storage;
}
constexpr bool IsShrine(BuildingKind kind)
{
    return kind >= BuildingKind::FirstShrine;
}

// One of several of its kind; the first has the number 1.
struct BuildingId
{
    void Pass(auto& fields)
    {
        fields(Kind, Index);
        Index = IsSingle(Kind) ? 1 : Index; // some records say 0
    }
    BuildingKind Kind = BuildingKind::None;
    uint8_t Index = 1;
    auto operator<=>(const BuildingId&) const = default;
};
