#pragma once

#include "core/message/AvatarParts.h"
#include "core/message/ReadPlace.h"

// Something happens to an object, and the record says no more than which one it is.
template <uint16_t Record>
struct ObjectNotice
{
    static constexpr uint16_t Identifier = Record;
    explicit ObjectNotice(ByteReader& reader)
    {
        reader.Skip(4);
        Object = reader.Read<uint32_t>();
    }
    uint32_t Object;
};

// The player enters the world.
struct WorldEntry
{
    static constexpr uint16_t Identifier = 10006;
    explicit WorldEntry(ByteReader& reader)
    {
        reader.Skip(4);
        PlayerId = reader.Read<uint32_t>();
        RoleId = reader.Read<uint32_t>();
        Place = ReadPlace(reader);
        Map = reader.Read<uint16_t>();
        reader.ReadInto(std::span(Parts));
        IsPrologue = reader.Read<uint8_t>() == 1;
    }
    uint32_t PlayerId; // another one on each map and line
    uint32_t RoleId;   // for good
    glm::vec3 Place;
    uint16_t Map;
    AvatarParts Parts;
    bool IsPrologue;
};

// He is on another line.
struct LineEntry
{
    static constexpr uint16_t Identifier = 10007;
    explicit LineEntry(ByteReader& reader)
    {
        reader.Skip(6);
        reader.ReadInto(std::span<std::byte>(Token));
    }
    std::array<std::byte, 25> Token; // for the answer
};

// What he has lived through in the prologue is over.
struct PrologueEnded
{
    static constexpr uint16_t Identifier = 10011;
    explicit PrologueEnded(ByteReader&) {}
};

// He stands somewhere else, on this map or another one.
struct MapPlacement
{
    static constexpr uint16_t Identifier = 15008;
    explicit MapPlacement(ByteReader& reader)
    {
        reader.Skip(8);
        Place = ReadPlace(reader);
        reader.Skip(2);
        Map = reader.Read<uint16_t>();
    }
    glm::vec3 Place;
    uint16_t Map;
};

// The same, under another id.
struct MapTransfer
{
    static constexpr uint16_t Identifier = 10508;
    explicit MapTransfer(ByteReader& reader)
    {
        reader.Skip(4);
        PlayerId = reader.Read<uint32_t>();
        Map = reader.Read<uint16_t>();
        reader.Skip(2);
        const glm::vec2 ground = ReadGroundPlace(reader);
        Place = {ground.x, 0.0f, ground.y};
    }
    uint32_t PlayerId;
    uint16_t Map;
    glm::vec3 Place;
};
