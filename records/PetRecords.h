/*
 * Keeps the player's picture of pets up to date and carries his wishes about them. A whole list or
 * a gained pet brings complete ListedPet records; the smaller notices then name a pet by its
 * number and bring only what has changed. In each record Pass gives the order in which the members
 * travel, with Unused for the gaps, so that order and the types of the members are the layout.
 * Notices pass the pet's number plainly, while requests wrap it in As::Pet.
 */
#pragma once

#include "records/PetRecord.h"

#include <vector>

// All that the player has.
struct PetListNotice
{
    static constexpr uint16_t Identifier = 26200;
    // The count goes ahead of the pets, with a gap between them, because a reader needs it before
    // the first entry. It travels as a uint8_t, which ends at 255.
    void Pass(auto& fields) { fields(Unused{1}, As::Count<uint8_t>(Pets), Unused{2}, Pets); }

    std::vector<ListedPet> Pets{};
};

// The answer to a wish about a pet.
using PetResult = uint8_t;

struct CatchAnswer
{
    static constexpr uint16_t Identifier = 26202;
    static constexpr PetResult Caught = 1;
    void Pass(auto& fields) { fields(Given, Unused{3}); }

    PetResult Given = Caught;
};

// One more, or none: an egg did not hatch.
struct PetGained
{
    static constexpr uint16_t Identifier = 26204;
    static constexpr PetResult Done = 11, Failed = 12;
    void Pass(auto& fields)
    {
        fields(Given, Unused{3});
        // Given has to pass before this test, since a reader learns only from it whether a pet
        // follows. With 11 a whole ListedPet comes next; with 12 the record ends here and Pet
        // keeps its defaults.
        if (Given == Done)
        {
            fields(Pet);
        }
    }

    PetResult Given = Done;
    ListedPet Pet{};
};

// Something happens to a pet, and the record says no more than which one it is.
template <uint16_t Number>
struct PetNotice
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Pet); }

    uint32_t Pet = 0;
};
using PetReleased = PetNotice<26206>;
using PetCalledOut = PetNotice<26217>;
using PetDismissed = PetNotice<26220>; // also another player's

struct PetRefined
{
    static constexpr uint16_t Identifier = 26233;
    // Results about pets share one row of numbers: 1 is a catch, 11 and 12 belong to PetGained, 31
    // and 32 to this record.
    static constexpr PetResult Done = 31, Failed = 32;
    void Pass(auto& fields) { fields(Pet, Soul, Given, Unused{3}); }

    uint32_t Pet = 0, Soul = 0; // the thing that it has become; 0 for none
    PetResult Given = Done;
};

// New numbers.
struct PetValue
{
    static constexpr uint16_t Identifier = 26207;
    enum class Kind : uint8_t
    {
        // These travel as numbers, from 0 for HP to 5 for ExtraStatus, so a new kind can only go
        // at the end.
        HP,
        MP,
        Exp,
        Energy,
        Loyalty,
        ExtraStatus
    };
    void Pass(auto& fields) { fields(Pet, What, Unused{3}, Value); }

    uint32_t Pet = 0;
    Kind What{};
    uint32_t Value = 0;
};

struct PetMaxima
{
    static constexpr uint16_t Identifier = 26208;
    void Pass(auto& fields) { fields(Pet, MaxHP, MaxMP, CombatValues); }

    uint32_t Pet = 0, MaxHP = 0, MaxMP = 0;
    std::array<uint16_t, 3> CombatValues{};
};

struct PetLevelUp
{
    static constexpr uint16_t Identifier = 26209;
    void Pass(auto& fields)
    {
        // Each maximum goes before its present value, while ListedPet has them the other way
        // round. All are uint32_t, so a swapped pair would still compile and pass.
        fields(Pet, Level, Unused{3}, Exp, NextExp, MaxHP, HP, MaxMP, MP, Attributes, CombatValues, PotentialPoints);
    }

    uint32_t Pet = 0;
    uint8_t Level = 0;
    uint32_t Exp = 0, NextExp = 0, MaxHP = 0, HP = 0, MaxMP = 0, MP = 0;
    std::array<uint16_t, 5> Attributes{};
    std::array<uint16_t, 3> CombatValues{};
    uint16_t PotentialPoints = 0;
};

struct PetPointsAssigned
{
    static constexpr uint16_t Identifier = 26211;
    // The points left come before the attributes here, but after them in PetLevelUp.
    void Pass(auto& fields) { fields(Pet, PotentialPoints, Attributes); }

    uint32_t Pet = 0;
    uint16_t PotentialPoints = 0;
    std::array<uint16_t, 5> Attributes{};
};

struct PetExtraAttribute
{
    static constexpr uint16_t Identifier = 26213;
    void Pass(auto& fields) { fields(Pet, ExtraStatus, Index, Unused{1}, Value); }

    uint32_t Pet = 0, ExtraStatus = 0;
    uint8_t Index = 0;
    uint16_t Value = 0;
};

// Also another player's.
struct PetRenamed
{
    static constexpr uint16_t Identifier = 26215;
    void Pass(auto& fields) { fields(Pet, As::Name(Name, PetRecord::NameUnits)); }

    uint32_t Pet = 0;
    std::u16string Name{};
};

struct PetSkillChange
{
    static constexpr uint16_t Identifier = 26228;
    // Besides the one skill, both arrays come whole and not as differences. Index is a uint32_t
    // here, unlike the uint8_t in PetExtraAttribute.
    void Pass(auto& fields) { fields(Pet, Index, Skill, Attributes, SkillAttributes); }

    uint32_t Pet = 0, Index = 0;
    PetSkill Skill{};
    std::array<uint16_t, 5> Attributes{}, SkillAttributes{};
};

// From now on it is the only one.
struct PetSkillLocked
{
    static constexpr uint16_t Identifier = 26230;
    void Pass(auto& fields) { fields(Pet, Index); }

    uint32_t Pet = 0, Index = 0;
};

struct PetActivityBegun
{
    static constexpr uint16_t Identifier = 26223;
    void Pass(auto& fields) { fields(Pet, Kind, Unused{7}, Seconds, Item, Unused{4}); }

    uint32_t Pet = 0;
    PetActivityKind Kind{};
    uint32_t Seconds = 0, Item = 0;
};

struct PetActivityEnded
{
    static constexpr uint16_t Identifier = 26225;
    void Pass(auto& fields) { fields(Pet, Unused{8}, Award, IsComplete, Unused{3}); }

    uint32_t Pet = 0, Award = 0;
    bool IsComplete = false;
};

// Another player's pet comes into view.
struct PetArrival
{
    static constexpr uint16_t Identifier = 26218;
    void Pass(auto& fields)
    {
        // A layout of its own, not one of PetRecord's: it has no attributes, skills or state, and
        // the name has the same limit of 20 units as elsewhere.
        fields(Owner, Id, Kind, As::Name(Name, PetRecord::NameUnits), Level, Unused{3}, HP, MaxHP, MP, MaxMP, Exp,
               NextExp);
    }

    uint32_t Owner = 0, Id = 0; // objects
    uint32_t Kind = 0;
    std::u16string Name{};
    uint8_t Level = 0;
    uint32_t HP = 0, MaxHP = 0, MP = 0, MaxMP = 0, Exp = 0, NextExp = 0;
};

// Requests of the player. Slots are those of his bag.
struct CatchPetRequest
{
    static constexpr uint16_t Identifier = 26201;
    void Pass(auto& fields) { fields(As::Slot(Snare), Unused{3}, As::Object(Prey)); }

    uint8_t Snare = 0;
    uint32_t Prey = 0;
};

struct HatchPetRequest
{
    static constexpr uint16_t Identifier = 26203;
    // Handed to As::Slot as an extra value beside the real slots. It is also the default, so a
    // request without a nest needs only its Egg set.
    static constexpr uint8_t NoNest = 255;
    void Pass(auto& fields) { fields(As::Slot(Egg), As::Slot(Nest, {NoNest})); }

    uint8_t Egg = 0, Nest = NoNest;
};

template <uint16_t Number>
struct PetRequest
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(As::Pet(Pet)); }

    uint32_t Pet = 0;
};
using ReleasePetRequest = PetRequest<26205>;
using CallPetOutRequest = PetRequest<26216>;
using DismissPetRequest = PetRequest<26219>;
using EndPetActivityRequest = PetRequest<26224>;

struct AssignPetPointsRequest
{
    static constexpr uint16_t Identifier = 26210;
    void Pass(auto& fields) { fields(As::Pet(Pet), Points, Unused{2}); }

    uint32_t Pet = 0;
    std::array<uint16_t, 5> Points{}; // for each of its attributes
};

struct RenamePetRequest
{
    static constexpr uint16_t Identifier = 26214;
    void Pass(auto& fields) { fields(As::Pet(Pet), As::Name(Name, PetRecord::NameUnits)); }

    uint32_t Pet = 0;
    std::u16string Name{};
};

struct BeginPetActivityRequest
{
    static constexpr uint16_t Identifier = 26221;
    void Pass(auto& fields)
    {
        // The bounds 1 to 3 are Work, Training and Quest. None is 0 and falls outside, and it is
        // the default, so Kind must be set before this is sent.
        fields(As::Pet(Pet), As::Between(Kind, 1, 3), Unused{3}, As::Thing(Item, {0}), Unused{4});
    }

    uint32_t Pet = 0;
    PetActivityKind Kind{};
    uint32_t Item = 0; // that helps with it; 0 for none
};

struct FeedPetRequest
{
    static constexpr uint16_t Identifier = 26226;
    // The slot is a uint32_t here and in the requests that teach or lock a skill, but a uint8_t in
    // those that catch or hatch.
    void Pass(auto& fields) { fields(As::Pet(Pet), As::Slot(Food)); }

    uint32_t Pet = 0, Food = 0;
};

struct TeachPetRequest
{
    static constexpr uint16_t Identifier = 26227;
    void Pass(auto& fields) { fields(As::Npc(Npc), As::Pet(Pet), As::Slot(Book)); }

    uint32_t Npc = 0, Pet = 0, Book = 0;
};

struct LockPetSkillRequest
{
    static constexpr uint16_t Identifier = 26229;
    void Pass(auto& fields)
    {
        // The empty PetRecord is made only to ask for the size of its array: 11 places give the
        // bounds 1 to 10. Place 0 cannot be locked by this request.
        fields(As::Npc(Npc), As::Pet(Pet), As::Slot(Lock), As::Between(Index, 1, PetRecord().Skills.size() - 1));
    }

    uint32_t Npc = 0, Pet = 0, Lock = 0, Index = 0;
};

struct PetSkillRequest
{
    static constexpr uint16_t Identifier = 26231;
    static constexpr uint32_t Nobody = UINT32_MAX;
    void Pass(auto& fields)
    {
        // Level starts as 0, below the lowest bound, so it must be set; Target may stay Nobody,
        // which is let through beside real objects.
        fields(As::Pet(Pet), As::Object(Target, {Nobody}), As::Skill(Skill), As::Between(Level, 1, 100), Unused{1},
               As::Ground{Place}, As::Ground{Aim});
    }

    uint32_t Pet = 0, Target = Nobody;
    uint16_t Skill = 0;
    uint8_t Level = 0;
    glm::vec2 Place{}, Aim{}; // the player's own, and the one that it is for
};

struct RefinePetRequest
{
    static constexpr uint16_t Identifier = 26232;
    // 0 is let through as Aid, and is its default, for refining without a helping thing.
    void Pass(auto& fields) { fields(As::Pet(Pet), As::Thing(Aid, {0}), AidCount, Unused{2}); }

    uint32_t Pet = 0, Aid = 0;
    uint16_t AidCount = 0;
};
