#pragma once

#include "core/message/MessageSubject.h"
#include "core/message/WorldRecords.h"
#include "logic/team/TeamRecords.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/server/Record.h"

// As the server does when the player enters the world.
inline void GiveRole(uint32_t object, uint32_t role)
{
    ByteReader nothing({});
    WorldEntry entry(nothing);
    entry.PlayerId = object;
    entry.RoleId = role;
    GetMainPlayer().EnterMap(entry);
}

struct ToldMember
{
    uint32_t Role; // those that end with 1, 2, 3 … are called A, B, C …
    uint8_t Line = 1;
};

// The player's team is this one.
inline void TellTeam(uint32_t team, uint32_t leader, const std::vector<ToldMember>& members,
                     TeamPick pick = TeamPick::Free)
{
    PracticeRecord record(TeamNotice::Identifier);
    record.At(4).Write(team);
    record.At(8).Write(leader);
    record.At(13).Write(pick);
    record.At(78).Write(uint8_t(members.size()));
    size_t start = 80;
    for (const ToldMember& member : members)
    {
        record.At(start).Write(member.Role);
        record.At(start + 12).Write(member.Line);
        record.At(start + 58).WriteText16(std::u16string(1, char16_t(u'@' + member.Role % 10)), 32);
        start += 124;
    }
    MessageSubject::Instance().SetMessage(NetMessage(record.Finish(start)));
}
