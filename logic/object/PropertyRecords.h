/*
 * Turns records about the numbers, speed, attributes and looks of players and other objects into
 * plain structs. Each struct has the number of its record as Identifier and reads itself in its
 * constructor. The reads follow the byte order of the record, so they can't change places. Nothing
 * is applied to an object here; Id says which one is meant, and records without it concern the one
 * who plays.
 */
#pragma once

#include "core/message/ReadPlace.h"
#include "logic/object/PlayerObject.h"

// New values of some of an object's numbers, as they follow each other in the record.
template <uint16_t Number, ObjectProperty... Fields>
struct ObjectNumbers
{
    static constexpr uint16_t Identifier = Number;
    explicit ObjectNumbers(ByteReader& reader)
    {
        reader.Skip(4);
        Id = reader.Read<uint32_t>();
        // Values[i] belongs to the i-th of Fields, so the template arguments must stand in record
        // order. With two Fields, 8 bytes are read here.
        reader.ReadInto(std::span<uint32_t>(Values));
    }
    uint32_t Id;
    std::array<uint32_t, sizeof...(Fields)> Values{};
};

struct SpeedChange
{
    static constexpr uint16_t Identifier = 16006;
    explicit SpeedChange(ByteReader& reader)
    {
        reader.Skip(4);
        Id = reader.Read<uint32_t>();
        Speed = ReadSpeed(reader);
    }
    uint32_t Id;
    float Speed;
};

// The player's own numbers, when he enters a map.
struct PlayerNumbers
{
    static constexpr uint16_t Identifier = 20200;
    // Says which property each of Values is: Values[0] is Exp, Values[7] is HP. The length of the
    // list also sets how much is read, 13 times 4 bytes.
    static constexpr ObjectProperty Fields[] = {
        ObjectProperty::Exp,      ObjectProperty::NextExp, ObjectProperty::ExpSum,    ObjectProperty::Gauge,
        ObjectProperty::MaxGauge, ObjectProperty::Energy,  ObjectProperty::MaxEnergy, ObjectProperty::HP,
        ObjectProperty::MP,       ObjectProperty::SP,      ObjectProperty::MaxHP,     ObjectProperty::MaxMP,
        ObjectProperty::MaxSP};
    explicit PlayerNumbers(ByteReader& reader)
    {
        reader.Skip(4);
        Name = reader.ReadText16(32);
        reader.ReadInto(std::span<uint32_t>(Values));
        Speed = ReadSpeed(reader);
    }
    std::u16string Name;
    std::array<uint32_t, std::size(Fields)> Values{};
    float Speed;
};

struct OwnAttributes
{
    static constexpr uint16_t Identifier = 20201;
    explicit OwnAttributes(ByteReader& reader)
    {
        reader.Skip(4);
        Attributes = ReadPlayerAttributes(reader);
    }
    PlayerAttributes Attributes;
};

// Of any player.
struct AttributesChange
{
    static constexpr uint16_t Identifier = 20202;
    explicit AttributesChange(ByteReader& reader)
    {
        reader.Skip(4);
        Id = reader.Read<uint32_t>();
        HP = reader.Read<uint32_t>();
        MP = reader.Read<uint32_t>();
        SP = reader.Read<uint32_t>();
        Attributes = ReadPlayerAttributes(reader);
    }
    uint32_t Id;
    uint32_t HP, MP, SP;
    PlayerAttributes Attributes;
};

struct AttributeChange
{
    static constexpr uint16_t Identifier = 20203;
    explicit AttributeChange(ByteReader& reader)
    {
        reader.Skip(4);
        Id = reader.Read<uint32_t>();
        Index = reader.Read<uint8_t>();
        // Fills up the four bytes that Index began, so Value starts at byte 12 of what is read
        // here.
        reader.Skip(3);
        // Four bytes for any index, also for 9 to 12, which PlayerAttributes reads from two.
        Value = reader.Read<uint32_t>();
    }
    uint32_t Id;
    uint8_t Index;
    uint32_t Value;
};

struct ExperienceGain
{
    static constexpr uint16_t Identifier = 20606;
    explicit ExperienceGain(ByteReader& reader)
    {
        reader.Skip(4);
        // Signed, unlike Exp, so it may be below 0.
        Gain = reader.Read<int32_t>();
        Exp = reader.Read<uint32_t>();
        IsOfOthers = reader.Read<bool>();
    }
    int32_t Gain;
    uint32_t Exp; // of the player, with the gain
    bool IsOfOthers;
};

// A player wears something else.
struct AppearanceChange
{
    static constexpr uint16_t Identifier = 15009;
    explicit AppearanceChange(ByteReader& reader)
    {
        reader.Skip(4);
        Id = reader.Read<uint32_t>();
        // Filled in place, so AvatarParts must have the size and order of the record.
        reader.ReadInto(std::span(Parts));
    }
    uint32_t Id;
    AvatarParts Parts;
};
