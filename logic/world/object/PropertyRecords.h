/*
 * Takes messages about the numbers and looks of players and other objects apart, each in the
 * constructor of its struct, field by field in the order of the bytes. Identifier is the number of
 * the message. Those about a given object derive from ObjectRecord, whose constructor runs first
 * and leaves the reader just behind the id; the others skip the first four bytes and hold no id.
 */
#pragma once

#include "logic/world/object/PlayerObject.h"
#include "records/ReadName.h"
#include "records/ReadPlace.h"

// Which object a record is about.
struct ObjectRecord
{
    explicit ObjectRecord(ByteReader& reader)
    {
        reader.Skip(4);
        Id = reader.Read<uint32_t>();
    }
    uint32_t Id;
};

// New values of some of its numbers, in the order of the fields.
template <uint16_t Number, ObjectProperty... Fields>
struct ObjectNumbers : ObjectRecord
{
    static constexpr uint16_t Identifier = Number;
    explicit ObjectNumbers(ByteReader& reader) : ObjectRecord(reader) { reader.ReadInto(std::span<uint32_t>(Values)); }
    // One value for each property in Fields, at the same position: three fields take 12 bytes.
    std::array<uint32_t, sizeof...(Fields)> Values{};
};

struct SpeedChange : ObjectRecord
{
    static constexpr uint16_t Identifier = 16006;
    // The base is built before Speed, so the speed is read from behind the id.
    explicit SpeedChange(ByteReader& reader) : ObjectRecord(reader), Speed(ReadSpeed(reader)) {}
    float Speed;
};

// A player wears something else.
struct AppearanceChange : ObjectRecord
{
    static constexpr uint16_t Identifier = 15009;
    explicit AppearanceChange(ByteReader& reader) : ObjectRecord(reader) { reader.ReadInto(std::span(Parts)); }
    AvatarParts Parts;
};

// Of any player.
struct AttributesChange : ObjectRecord
{
    static constexpr uint16_t Identifier = 20202;
    explicit AttributesChange(ByteReader& reader) : ObjectRecord(reader)
    {
        HP = reader.Read<uint32_t>();
        MP = reader.Read<uint32_t>();
        SP = reader.Read<uint32_t>();
        Attributes = ReadPlayerAttributes(reader);
    }
    uint32_t HP, MP, SP;
    // The first three are the maxima of HP, MP and SP, as PlayerObject keeps them.
    PlayerAttributes Attributes;
};

struct AttributeChange : ObjectRecord
{
    static constexpr uint16_t Identifier = 20203;
    explicit AttributeChange(ByteReader& reader) : ObjectRecord(reader)
    {
        Index = reader.Read<uint8_t>();
        // The index fills one byte of four; without the skip, the value would be read three bytes
        // too early.
        reader.Skip(3);
        Value = reader.Read<uint32_t>();
    }
    uint8_t Index;
    uint32_t Value;
};

// The player's own numbers, when he enters a map.
struct PlayerNumbers
{
    static constexpr uint16_t Identifier = 20200;
    explicit PlayerNumbers(ByteReader& reader)
    {
        reader.Skip(4);
        Name = ReadName(reader, 32);
        // 13 numbers, so 52 bytes lie between the name and the speed.
        reader.ReadInto(std::span<uint32_t>(Values));
        Speed = ReadSpeed(reader);
    }
    std::u16string Name;
    std::array<uint32_t, 13> Values{}; // from his experience to the maximum of his SP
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

struct ExperienceGain
{
    static constexpr uint16_t Identifier = 20606;
    explicit ExperienceGain(ByteReader& reader)
    {
        reader.Skip(4);
        Gain = reader.Read<int32_t>();
        Exp = reader.Read<uint32_t>();
        IsOfOthers = reader.Read<bool>();
    }
    // Signed, unlike the total, so it can also hold a loss.
    int32_t Gain;
    uint32_t Exp; // of the player, with the gain
    bool IsOfOthers;
};
