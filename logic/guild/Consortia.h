#pragma once

#include "logic/guild/ConsortiaRights.h"
#include "logic/guild/ResourceSet.h"
#include "records/RoleRecord.h"

// A guild, as far as it is known. Ids of 0 are none.
struct Consortia
{
    Consortia() = default;
    explicit Consortia(ByteReader& reader);
    static constexpr size_t NameUnits = 32; // also of alliances and players

    uint32_t Id = 0;
    std::u16string Name, ChairmanName;
    uint32_t Union = 0;
    std::u16string UnionName;
    uint8_t Level = 0;
    uint32_t MemberCount = 0, SeniorCount = 0;
    std::array<uint32_t, 5> Values{}; // merit, honour, deeds, gifts and fame
    ResourceSet Resources{};
    std::u16string Declaration;
    int64_t RefreshTime = 0; // when the server has told that; 0: it should be asked
};

// One of the player's own guild.
struct ConsortiaMember : RoleRecord
{
    ConsortiaMember() = default;
    explicit ConsortiaMember(ByteReader& reader);
    bool IsSenior() const { return Title >= 11; }

    uint32_t Role = 0;
    ConsortiaDuty Duty{};
    uint32_t Title = 0;
    uint32_t Gifts = 0, Merit = 0, Tasks = 0, MostTasks = 0;
    bool IsPresent = false;
};
