#pragma once

#include "records/RoleRecord.h"
#include "records/WorldRecords.h"

// Another player comes into view.
struct PlayerArrival
{
    static constexpr uint16_t Identifier = 15000;
    void Pass(auto& fields)
    {
        fields(As::Name(Name), Id, RoleId, Unused{4}, HP, MaxHP, MP, MaxMP, As::Place{Place}, As::Speed{Speed},
               Unused{8}, Look.Sex, Level, Unused{1}, Look.Job, Look.Race, Look.Face, Unused{2}, PKMode, Unused{1},
               PKValue, Parts);
    }

    std::u16string Name{};
    uint32_t Id = 0, RoleId = 0;
    uint32_t HP = 0, MaxHP = 0, MP = 0, MaxMP = 0;
    glm::vec3 Place{};
    float Speed = 0;
    uint8_t Level = 0;
    RoleLook Look{};
    uint8_t PKMode = 0;
    uint16_t PKValue = 0;
    AvatarParts Parts{};
};

// An NPC does.
struct NPCArrival
{
    static constexpr uint16_t Identifier = 15001;
    void Pass(auto& fields) { fields(TypeId, Id, As::Place{Place}, As::Direction{Direction}, Marks, Level, Unused{1}); }

    uint32_t TypeId = 0, Id = 0;
    glm::vec3 Place{};
    float Direction = 0;
    uint16_t Marks = 0;
    uint8_t Level = 0;
};

// A monster or boss does.
struct MonsterArrival
{
    static constexpr uint16_t Identifier = 15002;
    enum class Kind : uint8_t
    {
        Monster,
        Boss
    };
    void Pass(auto& fields)
    {
        fields(TypeId, Id, HP, MaxHP, As::Place{Place}, As::Direction{Direction}, Marks, Level, Unused{1}, Rank,
               Unused{1});
        fields.Require(Rank <= Kind::Boss);
    }

    uint32_t TypeId = 0, Id = 0;
    uint32_t HP = 0, MaxHP = 0;
    glm::vec3 Place{};
    float Direction = 0;
    uint16_t Marks = 0;
    uint8_t Level = 0;
    Kind Rank{};
};

// One or several objects are out of view.
using ObjectLeft = ObjectNotice<15003>;
struct ObjectsLeft
{
    static constexpr uint16_t Identifier = 15004;
    void Pass(auto& fields) { fields(As::Count<uint16_t>(Ids), Unused{2}, Ids); }

    std::vector<uint32_t> Ids{};
};

// All that stands on the map has been told.
struct MapDescribed
{
    static constexpr uint16_t Identifier = 10009;
    void Pass(auto& fields) { fields(Unused{2}); }
};

// Somebody walks on to a place.
struct WalkNotice
{
    static constexpr uint16_t Identifier = 15005;
    void Pass(auto& fields) { fields(Id, As::Ground{Place}); }

    uint32_t Id = 0;
    glm::vec2 Place{};
};

// Where the player is on his way. The server puts him back from where he cannot be.
struct WalkReport
{
    static constexpr uint16_t Identifier = 15005;
    void Pass(auto& fields) { fields(Unused{4}, Place.x, Place.y); }

    glm::vec2 Place{};
};

// The owner of a monster.
struct OwnerNotice
{
    static constexpr uint16_t Identifier = 15010;
    enum class Kind : uint8_t
    {
        Team = 2,
        Guild
    };
    void Pass(auto& fields) { fields(Id, Owner, Unused{1}, As::LastName(Name)); }

    uint32_t Id = 0;
    Kind Owner{};
    std::u16string Name{};
};
