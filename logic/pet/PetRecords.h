#pragma once

#include "logic/world/object/PetRecord.h"

#include <vector>

// What the server tells of the player's pets. Names say what a number does; those of requests stand in PetSysManager
// and its neighbours.

// All that he has.
struct PetListNotice
{
    static constexpr uint16_t Identifier = 26200;
    explicit PetListNotice(ByteReader& reader);
    std::vector<Ref<PetData>> Pets;
};

struct CatchAnswer
{
    static constexpr uint16_t Identifier = 26202;
    explicit CatchAnswer(ByteReader& reader);
    bool IsCaught;
};

// One more, or none: an egg did not hatch.
struct PetGained
{
    static constexpr uint16_t Identifier = 26204;
    explicit PetGained(ByteReader& reader);
    Ref<PetData> Pet;
};

// Something happens to that one.
template <uint16_t Number>
struct PetNotice
{
    static constexpr uint16_t Identifier = Number;
    explicit PetNotice(ByteReader& reader)
    {
        reader.Skip(4);
        Pet = reader.Read<uint32_t>();
    }
    uint32_t Pet;
};
using PetReleased = PetNotice<26206>;
using PetCalledOut = PetNotice<26217>;
using PetDismissed = PetNotice<26220>;

struct PetRefined : PetNotice<26233>
{
    explicit PetRefined(ByteReader& reader);
    uint32_t Soul; // the thing that it has become; 0 for none
    bool IsDone;
};

// New numbers.
struct PetValue : PetNotice<26207>
{
    explicit PetValue(ByteReader& reader);
    enum class Kind : uint8_t
    {
        HP,
        MP,
        Exp,
        Energy,
        Loyalty,
        ExtraStatus
    };
    Kind What;
    uint32_t Value;
};

struct PetMaxima : PetNotice<26208>
{
    explicit PetMaxima(ByteReader& reader);
    uint32_t MaxHP, MaxMP;
    std::array<uint16_t, 3> CombatValues;
};

struct PetLevelUp : PetNotice<26209>
{
    explicit PetLevelUp(ByteReader& reader);
    uint32_t Level, Exp, NextExp, MaxHP, HP, MaxMP, MP;
    std::array<uint16_t, 5> Attributes;
    std::array<uint16_t, 3> CombatValues;
    uint16_t PotentialPoints;
};

struct PetPointsAssigned : PetNotice<26211>
{
    explicit PetPointsAssigned(ByteReader& reader);
    uint16_t PotentialPoints;
    std::array<uint16_t, 5> Attributes;
};

struct PetExtraAttribute : PetNotice<26213>
{
    explicit PetExtraAttribute(ByteReader& reader);
    uint32_t ExtraStatus;
    uint8_t Index;
    uint16_t Value;
};

// Also another player's.
struct PetRenamed : PetNotice<26215>
{
    explicit PetRenamed(ByteReader& reader);
    std::u16string Name;
};

struct PetSkillChange : PetNotice<26228>
{
    explicit PetSkillChange(ByteReader& reader);
    uint32_t Index;
    PetSkill Skill;
    std::array<uint16_t, 5> Attributes, SkillAttributes;
};

// From now on it is the only one.
struct PetSkillLocked : PetNotice<26230>
{
    explicit PetSkillLocked(ByteReader& reader);
    uint32_t Index;
};

struct PetActivityBegun : PetNotice<26223>
{
    explicit PetActivityBegun(ByteReader& reader);
    PetActivityKind Kind;
    uint32_t Seconds, Item;
};

struct PetActivityEnded : PetNotice<26225>
{
    explicit PetActivityEnded(ByteReader& reader);
    uint32_t Award;
    bool IsComplete;
};
