#pragma once

#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "platform/Ref.h"

#include <array>
#include <vector>

// One of the places that a pet has for skills.
struct PetSkill
{
    bool IsLocked = false;
    bool IsFilled = false;
    bool IsOnlyOnDemand = false; // else the pet uses it by itself in a fight
    uint32_t Group = 0;          // a skill has one for all its levels
    uint16_t Id = 0;
    uint8_t Level = 0;

    bool operator==(const PetSkill&) const = default;
};

enum class PetState : uint8_t
{
    Idle,
    CalledOut,
    Busy,  // as its activity says
    Locked // lies in a stall or a trade
};

enum class PetActivityKind : uint8_t
{
    None,
    Work,
    Training,
    Quest
};

// What a player may know of a pet, his own or another one's.
struct PetRecord
{
    static constexpr size_t NameUnits = 20;

    uint32_t Kind = 0; // in the tables of pets
    std::u16string Name;
    uint8_t Type = 0, Quality = 0, AttackType = 0;
    uint8_t CarryLevel = 0; // that its owner needs to call it out
    uint8_t Sex = 0;
    uint32_t Level = 0;
    uint32_t HP = 0, MaxHP = 0, MP = 0, MaxMP = 0;
    uint32_t Exp = 0, NextExp = 0; // at which the level ends
    uint32_t ExtraStatus = 0;      // shown with the next two, which reach 100
    uint8_t Energy = 0, Loyalty = 0;
    std::array<uint16_t, 3> CombatValues{};
    std::array<uint16_t, 5> Attributes{}, ExtraAttributes{}, SkillAttributes{};
    uint16_t PotentialPoints = 0; // to be spent on attributes
    PetState State = PetState::Idle;
    PetActivityKind Activity = PetActivityKind::None;
    std::array<PetSkill, 11> Skills;

    bool operator==(const PetRecord&) const = default;
};

// One of the player's pets, or one that lies in a stall. Whoever shows it shares it.
struct PetData : Counted, PetRecord
{
    uint32_t Id = 0;       // also of its object in the world
    uint8_t LockPlace = 0; // who holds a locked one
};

PetSkill ReadPetSkill(ByteReader& reader);
void WritePetSkill(ByteWriter& writer, const PetSkill& skill);
// As the list of the player's pets has it, and as a stall has it. The reader may have failed then.
Ref<PetData> ReadListedPet(ByteReader& reader);
Ref<PetData> ReadStalledPet(ByteReader& reader);

// As players hand it on to each other.
PetRecord ReadLinkedPet(ByteReader& reader);
std::vector<std::byte> WriteLinkedPet(const PetRecord& pet);
