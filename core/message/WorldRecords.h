#pragma once

#include "core/message/AvatarParts.h"
#include "core/message/ReadPlace.h"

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
    explicit LineEntry(ByteReader&) {}
};
