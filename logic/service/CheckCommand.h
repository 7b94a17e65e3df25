#pragma once

#include <cstdint>
#include <variant>

class Thing;

// Questions about a thing, by their numbers. Some look at something else as well.
enum class CheckCmdType : uint32_t
{
    AnyItem = 0,
    AnyEquipment = 1,
    Bijou = 2, // a gem
    Formula = 3,
    BijouUnderFormula = 4, // the formula: whether it blends that gem
    EquipWithBijou = 5,
    EquipWithCavity = 6,
    EquipWithHideCavity = 7, // its soul hole is open
    ItemUpdateHide = 8,
    CavityItem = 9,    // the piece: whether the item with that id drills its next hole
    BijouAllowed = 10, // the gem: whether equipment of that type takes it
    EquipWithThreeBijou = 11,
    EquipSameBijou = 12, // the gem: whether that piece has one like it
    PetWorkFood = 13,
    PetDrillItem = 14,
    PetSkillBook = 15,
    PetSkillGridLock = 16,
    PetSkillSmelt = 17,
    PetRestoreHp = 18,
    PetRestoreMp = 19,
    PetRestoreHpMp = 20,
    PlayerRestoreHp = 21,
    PlayerRestoreMp = 22,
    PlayerRestoreHpSlow = 23,
    PlayerRestoreMpSlow = 24
};

// An id, a type or another thing.
using CheckOperand = std::variant<std::monostate, uint32_t, const Thing*>;

// No for null, and for a question that there is not.
bool CheckThing(CheckCmdType type, const Thing* thing, const CheckOperand& other = {});
