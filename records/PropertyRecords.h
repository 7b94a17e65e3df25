/*
 * Lays out the records that carry the numbers of a player or another object, from health and speed
 * to attributes and levels. Pass lists the fields in the order of the bytes, and a reader such as
 * FieldReader hands itself to it and fills them one by one. So the order of the arguments there is
 * the format, while that of the members is free.
 */
#pragma once

#include "records/AvatarParts.h"
#include "records/Fields.h"

// One number of an object is another one now.
template <uint16_t Record, typename Number = uint32_t>
struct NumberChange
{
    static constexpr uint16_t Identifier = Record;
    void Pass(auto& fields) { fields(Object, Value); }

    uint32_t Object = 0;
    // Its type sets the width in the record: 4 bytes for HPChange, 1 for PKModeChange.
    Number Value{};
};
using HPChange = NumberChange<16002>;
using MPChange = NumberChange<16003>;
using SPChange = NumberChange<16004>;
using GaugeChange = NumberChange<16005>;
using PKModeChange = NumberChange<27204, uint8_t>;
using PKValueChange = NumberChange<27205, uint16_t>;
using PKFlagChange = NumberChange<27206, uint8_t>;

struct HealthChange
{
    static constexpr uint16_t Identifier = 16000;
    void Pass(auto& fields) { fields(Object, HP, MP); }

    uint32_t Object = 0, HP = 0, MP = 0;
};

struct SpeedChange
{
    static constexpr uint16_t Identifier = 16006;
    void Pass(auto& fields) { fields(Object, As::Speed{Speed}); }

    uint32_t Object = 0;
    float Speed = 0;
};

// A player wears something else.
struct AppearanceChange
{
    static constexpr uint16_t Identifier = 15009;
    void Pass(auto& fields) { fields(Object, Parts); }

    uint32_t Object = 0;
    AvatarParts Parts{};
};

// The numbers behind a player's strength; some are the bits of a float. The first three are the maxima of HP, MP and
// SP.
struct PlayerAttributes : std::array<uint32_t, 36>
{
    void Pass(auto& fields)
    {
        // Entries 9 to 12 take two bytes each and the other 32 take four, 136 in all.
        constexpr size_t firstShort = 9, lastShort = 12;
        for (size_t i = 0; i < size(); ++i)
        {
            uint32_t& attribute = (*this)[i];
            if (i < firstShort || i > lastShort)
            {
                fields(attribute);
                continue;
            }
            // Loaded first so that a writer has the value to send; a reader replaces it.
            auto value = int16_t(attribute);
            fields(value);
            // The sign is kept: the bytes FF FF become -1 and are stored as 0xFFFFFFFF.
            attribute = uint32_t(value);
        }
    }
};

struct OwnAttributes
{
    static constexpr uint16_t Identifier = 20201;
    void Pass(auto& fields) { fields(Attributes); }

    PlayerAttributes Attributes{};
};

// Of any player.
struct AttributesChange
{
    static constexpr uint16_t Identifier = 20202;
    void Pass(auto& fields) { fields(Object, HP, MP, SP, Attributes); }

    uint32_t Object = 0;
    uint32_t HP = 0, MP = 0, SP = 0;
    PlayerAttributes Attributes{};
};

struct AttributeChange
{
    static constexpr uint16_t Identifier = 20203;
    // The gap puts Value at offset 8, after 4 bytes of Object and 1 of Index.
    void Pass(auto& fields) { fields(Object, Index, Unused{3}, Value); }

    uint32_t Object = 0;
    uint8_t Index = 0;
    uint32_t Value = 0;
};

// The player's own numbers, when he enters a map.
struct PlayerNumbers
{
    static constexpr uint16_t Identifier = 20200;
    void Pass(auto& fields)
    {
        // FieldReader skips unused bytes only before a further field, so a record may end right
        // after Speed.
        fields(As::Name(Name), Exp, NextExp, ExpSum, Gauge, MaxGauge, Energy, MaxEnergy, HP, MP, SP, MaxHP, MaxMP,
               MaxSP, As::Speed{Speed}, Unused{4});
    }

    std::u16string Name{};
    uint32_t Exp = 0, NextExp = 0, ExpSum = 0;
    uint32_t Gauge = 0, MaxGauge = 0, Energy = 0, MaxEnergy = 0;
    uint32_t HP = 0, MP = 0, SP = 0, MaxHP = 0, MaxMP = 0, MaxSP = 0;
    float Speed = 0;
};

// A player has reached another level.
struct LevelUp
{
    static constexpr uint16_t Identifier = 20605;
    void Pass(auto& fields)
    {
        // MaxHP, MaxMP and MaxSP come before their current values here, unlike in PlayerNumbers; a
        // swap would still compile and mix them up.
        fields(Object, Level, ExpSum, NextExp, Exp, MaxHP, HP, MaxMP, MP, MaxSP, SP, MaxGauge, MaxEnergy);
    }

    uint32_t Object = 0;
    uint32_t Level = 0, ExpSum = 0, NextExp = 0, Exp = 0;
    uint32_t MaxHP = 0, HP = 0, MaxMP = 0, MP = 0, MaxSP = 0, SP = 0, MaxGauge = 0, MaxEnergy = 0;
};

struct LevelUpRequest
{
    static constexpr uint16_t Identifier = 20614;
    // It has no fields: the identifier says it all.
    void Pass(auto&) {}
};

struct ExperienceGain
{
    static constexpr uint16_t Identifier = 20606;
    void Pass(auto& fields) { fields(Gain, Exp, IsOfOthers); }

    // Signed, so it can be below zero.
    int32_t Gain = 0;
    uint32_t Exp = 0; // of the player, with the gain
    bool IsOfOthers = false;
};
