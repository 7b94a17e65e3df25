#pragma once

#include "records/AvatarParts.h"
#include "records/Fields.h"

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

    std::u16string Name{};
    uint8_t Level = 1;
    RoleLook Look{};
    AvatarParts Parts{};
};
