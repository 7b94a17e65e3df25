/*
 * Numbers the attributes from 1 to 45 and keeps one double for each. The kind less one is the
 * index into both the table of names and an AttributeBlock's values, so the enum, the table and
 * the block must stay in step. IsKind guards each of these lookups against None and numbers above
 * Last.
 */
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

// What a thing can give to its wearer. The numbers are those of records and texts ("AppendAttributeType_1" …).
enum class AttributeKind : uint8_t
{
    None = 0,
    MaxHp = 1,
    MaxMp,
    MinAttack,
    MaxAttack,
    Defence,
    MinMagicAk,
    MaxMagicAk,
    MagicDefence,
    // Sizes the table and the block. Kinds 9 to 44 have no name here but are valid as numbers: 14
    // finds AttackIgnorePer at index 13.
    Last = 45
};

struct AttributeInfo
{
    const char* Name; // in tables
    bool IsFraction = false;
};

// In the order of the kinds, from 1 on.
constexpr std::array<AttributeInfo, size_t(AttributeKind::Last)> Attributes = {{
    {"MaxHp"},
    {"MaxMp"},
    {"MinAttack"},
    {"MaxAttack"},
    {"Defence"},
    {"MinMagicAk"},
    {"MaxMagicAk"},
    {"MagicDefence"},
    {"InjuryImbibe"},
    {"Hit"},
    {"Miss"},
    {"FuryAddAk"},
    {"FuryAddRec"},
    {"AttackIgnorePer", true},
    {"MagicAkIgnorePer", true},
    {"AttackAdd"},
    {"MagicAkAdd"},
    {"FuryInjuryAddPer", true},
    {"FuryInjuryAdd"},
    {"AttackAddPer", true},
    {"MagicAkAddPer", true},
    {"AttackReducePer", true},
    {"MagicAkReducePer", true},
    {"AttackReduce"},
    {"MagicAkReduce"},
    {"FuryInjuryReducePer", true},
    {"FuryInjuryReduce"},
    {"StealHpPer", true},
    {"StealHp"},
    {"StealMpPer", true},
    {"StealMp"},
    {"ReactionPer", true},
    {"Reaction"},
    {"AddInjuryOfSanctity"},
    {"AddInjuryOfShadow"},
    {"AddInjuryOfFrost"},
    {"AddInjuryOfFire"},
    {"SanctityInjuryReduce"},
    {"ShadowInjuryReduce"},
    {"FrostInjuryReduce"},
    {"FireInjuryReduce"},
    {"DizzyResist"},
    {"ProhibitResist"},
    {"AstrictResist"},
    {"DecelerateResist"},
}};

constexpr bool IsKind(AttributeKind kind)
{
    return kind > AttributeKind::None && kind <= AttributeKind::Last;
}
constexpr bool IsFraction(AttributeKind kind)
{
    // IsKind has to come first: None would turn into index 0 - 1, which wraps round to a huge
    // size_t.
    return IsKind(kind) && Attributes[size_t(kind) - 1].IsFraction;
}

// A number for each kind; 0 is none.
class AttributeBlock
{
public:
    double Get(AttributeKind kind) const { return IsKind(kind) ? Values[size_t(kind) - 1] : 0; }
    void Set(AttributeKind kind, double value)
    {
        // A kind out of range is dropped without a word, and Get gives 0 for it.
        if (IsKind(kind))
        {
            Values[size_t(kind) - 1] = value;
        }
    }
    bool operator==(const AttributeBlock&) const = default;

private:
    std::array<double, Attributes.size()> Values{};
};
