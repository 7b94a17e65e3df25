#pragma once

#include "Lib_Base/Inc/ByteReader.h"

#include <array>

// The player enters the world.
struct WorldEntry
{
    static constexpr uint16_t Identifier = 10006;
    explicit WorldEntry(ByteReader& reader)
    {
        reader.Skip(4);
        PlayerId = reader.Read<uint32_t>();
        RoleId = reader.Read<uint32_t>();
        X = reader.Read<float>();
        Height = reader.Read<float>();
        Z = reader.Read<float>();
        Map = reader.Read<uint16_t>();
        reader.ReadInto<uint16_t>(Look);
        IsPrologue = reader.Read<uint8_t>() == 1;
    }
    uint32_t PlayerId; // another one on each map and line
    uint32_t RoleId;   // for good
    float X, Height, Z;
    uint16_t Map;
    std::array<uint16_t, 22> Look{}; // as in a role
    bool IsPrologue;
};

// He is on another line.
struct LineEntry
{
    static constexpr uint16_t Identifier = 10007;
    explicit LineEntry(ByteReader&) {}
};
