#pragma once

#include <compare>
#include <cstdint>

// What things lie in, as records name it.
enum class ContainerType : uint8_t
{
    None = 0,
    NormalBag = 1,
    QuestBag = 2,
    NormalStorage = 4,
    RewardStorage = 5,
    Worn = 6,   // what the player wears
    BuyBack = 7 // what a merchant keeps for him
};
constexpr bool IsBag(ContainerType type)
{
    return type == ContainerType::NormalBag || type == ContainerType::QuestBag;
}
constexpr bool IsStorage(ContainerType type)
{
    return type == ContainerType::NormalStorage || type == ContainerType::RewardStorage;
}

// A slot of a container. Another thing may lie there a moment later: whoever waits for something remembers the thing's
// number, too.
struct ThingPlace
{
    ContainerType Container = ContainerType::None;
    int32_t Slot = -1;

    auto operator<=>(const ThingPlace&) const = default;
};

// What holds a thing: until that is over, it cannot be moved, used, put on or thrown away.
enum class ThingLockState : uint8_t
{
    Free = 0,
    Use = 1,
    Equip = 2, // put on or taken off
    Move = 3,
    Exchange = 4, // with the thing in another slot
    Destroy = 5,
    Split = 6,
    Merge = 7,
    Tidy = 8,
    Transfer = 9, // between bag and storage
    Trade = 10,
    Sale = 11, // on its way to a shop
    Forge = 12,
    Gem = 13,
    Artifact = 14,
    Villager = 15, // what an NPC does with it
    Pet = 16,
    Appraisal = 17,
    MapAppraisal = 18,
    Stall = 19,
    StallSale = 20,
    Quest = 21,
    Enlarge = 22, // it enlarges a container
    Auction = 23,
    Mend = 24,
    TreasureBox = 25,
    Guild = 26 // what a guild founds or builds with
};
