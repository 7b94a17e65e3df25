#pragma once

#include <cstdint>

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
