#pragma once

#include "records/AvatarParts.h"
#include "records/Fields.h"

#include <vector>

// What a role is from its birth on. Sex is 1 for men and 2 for women; race and job have a bit each.
struct RoleLook
{
    uint8_t Sex = 0;
    uint8_t Race = 0; // giants 2, elves 4
    uint8_t Job = 0;  // warriors 1, bowmen 2, mages 4, poets 8
    uint8_t Face = 0; // its portrait
};

// What the choice of a role shows of it.
struct RoleRecord
{
    void Pass(auto& fields)
    {
        fields(As::Text(Name, 32), Level, Look.Sex, Look.Race, Look.Job, Parts, Look.Face, Unused{1});
    }

    std::u16string Name;
    uint8_t Level = 1;
    RoleLook Look{};
    AvatarParts Parts{};
};

// The roles of the account.
struct RoleList
{
    static constexpr uint16_t Identifier = 10002;
    static constexpr size_t Most = 4;
    void Pass(auto& fields) { fields(As::Count<uint8_t>(Roles, Most), Unused{1}, Roles); }

    std::vector<RoleRecord> Roles;
};

// What became of a request for a role: to make, delete or enter the world with it. Entering has an answer only when it
// is refused.
struct RoleAnswer
{
    static constexpr uint16_t Identifier = 10106;
    static constexpr uint16_t Create = 10003, Delete = 10004, Enter = 10005; // the requests
    enum class Result : uint32_t
    {
        Created = 1,
        WrongLength,
        ForbiddenName,
        HasRole,
        NameTaken,
        CannotDelete,
        NotDeleted,
        Deleted,
        CannotDelete1,
        CannotDelete2,
        NoRoles
    };
    void Pass(auto& fields) { fields(Request, Unused{2}, Given); }

    uint16_t Request = 0; // its identifier
    Result Given{};
};
