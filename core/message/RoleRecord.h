#pragma once

#include "Lib_Base/Inc/ByteReader.h"

#include <array>
#include <string>
#include <vector>

// What the choice of a role shows of it.
struct RoleRecord
{
    // Pairs of id and level.
    enum Part
    {
        Body = 0,
        Head = 2,
        Gloves = 4,
        Boots = 6,
        Top = 8,
        Shoulder = 10,
        Neck = 12,
        Back = 14,
        LeftHold = 16,
        RightHold = 18,
        Shield = 20,
        PartWords = 22
    };

    std::u16string Name;
    uint8_t Level = 1;
    uint8_t Sex = 0;
    uint8_t Race = 0;
    uint8_t Job = 0;
    std::array<uint16_t, PartWords> Parts{};
    uint8_t Portrait = 0;
};

// The roles of the account, four at most.
struct RoleList
{
    static constexpr uint16_t Identifier = 10002;
    explicit RoleList(ByteReader& reader);
    std::vector<RoleRecord> Roles;
};

// What became of a request for a role: to make, delete or enter the world with it. Entering has an answer only when it
// is refused.
struct RoleAnswer
{
    static constexpr uint16_t Identifier = 10106;
    explicit RoleAnswer(ByteReader& reader)
    {
        reader.Skip(4);
        Request = reader.Read<uint16_t>();
        reader.Skip(2);
        Result = reader.Read<uint32_t>();
    }
    uint16_t Request; // its identifier
    uint32_t Result;
};
