#pragma once

#include "logic/world/object/GameObjectManager.h"
#include "records/TeamRecords.h"
#include "records/WorldRecords.h"
#include "tests/records/TellGame.h"

// As the server does when the player enters the world.
inline void GiveRole(uint32_t object, uint32_t role)
{
    WorldEntry entry;
    entry.PlayerId = object;
    entry.RoleId = role;
    GetMainPlayer().EnterMap(entry);
}

struct ToldMember
{
    uint32_t Role; // those that end with 1, 2, 3 … are called A, B, C …
    uint8_t Line = 1;
};

inline TeamMember MakeMember(const ToldMember& member)
{
    TeamMember made;
    made.Role = member.Role;
    made.Line = member.Line;
    made.Name = std::u16string(1, char16_t(u'@' + member.Role % 10));
    return made;
}

// The player's team is this one.
inline void TellTeam(uint32_t team, uint32_t leader, const std::vector<ToldMember>& members,
                     TeamPick pick = TeamPick::Free)
{
    TeamNotice notice{{.Id = team, .Name = {}, .Leader = leader, .Pick = pick, .Members = {}}};
    std::ranges::transform(members, std::back_inserter(notice.Team.Members), MakeMember);
    TellGame(std::move(notice));
}
