#pragma once

#include "records/Fields.h"

// One of the places that a pet has for skills.
struct PetSkill
{
    void Pass(auto& fields)
    {
        fields(IsLocked, Unused{1}, IsFilled, IsOnlyOnDemand, Group, Id, Unused{2}, Level, Unused{7});
    }
    bool operator==(const PetSkill&) const = default;

    bool IsLocked = false;
    bool IsFilled = false;
    bool IsOnlyOnDemand = false; // else the pet uses it by itself in a fight
    uint32_t Group = 0;          // a skill has one for all its levels
    uint16_t Id = 0;
    uint8_t Level = 0;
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

// A pet as any player may know it. Records have it in the three layouts below.
struct PetRecord
{
    static constexpr size_t NameUnits = 20;

    void PassNature(auto& fields)
    {
        fields(As::Name(Name, NameUnits), Type, Quality, AttackType, CarryLevel, Sex, Level);
    }
    void PassValues(auto& fields)
    {
        fields(CombatValues, Attributes, ExtraAttributes, SkillAttributes, PotentialPoints);
    }
    bool operator==(const PetRecord&) const = default;

    uint32_t Kind = 0; // in the tables of pets
    std::u16string Name{};
    uint8_t Type = 0, Quality = 0, AttackType = 0;
    uint8_t CarryLevel = 0; // that its owner needs to call it out
    uint8_t Sex = 0, Level = 0;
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
};

// As its owner has it in his list, and both sides of a trade.
struct ListedPet : PetRecord
{
    void Pass(auto& fields)
    {
        fields(Id, Kind);
        PassNature(fields);
        fields(Energy, Loyalty, ExtraStatus, HP, MaxHP, MP, MaxMP, Exp, NextExp);
        PassValues(fields);
        fields(State, Activity, Unused{8}, ActivityItem, Skills);
    }

    uint32_t Id = 0;           // also of its object in the world
    uint32_t ActivityItem = 0; // that helps with what it is at
};

// As it lies in a stall.
struct StalledPet : PetRecord
{
    void Pass(auto& fields)
    {
        fields(Id, Kind, Unused{16});
        PassNature(fields);
        fields(Unused{2}, HP, MP, MaxHP, MaxMP, Exp, NextExp, ExtraStatus, Unused{1}, State, Unused{1}, Activity,
               Unused{8}, Energy, Loyalty);
        PassValues(fields);
        fields(Unused{32}, Skills);
    }

    uint32_t Id = 0;
};

// As players show it to each other in the chat.
struct LinkedPet : PetRecord
{
    void Pass(auto& fields)
    {
        fields(Kind);
        PassNature(fields);
        fields(State, Activity, Energy, Loyalty);
        PassValues(fields);
        fields(HP, MP, MaxHP, MaxMP, Exp, NextExp, ExtraStatus, Skills);
    }
};
