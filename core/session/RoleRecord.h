#pragma once

#include "core/message/NetMessage.h"

#include <array>
#include <optional>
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

// The roles in a record 10002, four at most; nothing, with a log line, when it is damaged.
std::optional<std::vector<RoleRecord>> ReadRoleList(const NetMessage& message);
