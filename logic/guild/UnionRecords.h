#pragma once

#include "logic/guild/ConsortiaRecords.h"
#include "records/ReadName.h"

// Guilds that belong together: an alliance. Which ones, each guild knows.
struct Union
{
    Union() = default;
    explicit Union(ByteReader& reader);

    uint32_t Id = 0;
    std::u16string Name;
    uint32_t Leader = 0; // the guild that has founded it
    std::u16string Notice;
    int64_t RefreshTime = 0; // when the server has told that
};

using UnionList = ConsortiaEntries<24603, Union>;

struct UnionGuildLeft
{
    static constexpr uint16_t Identifier = 24613;
    explicit UnionGuildLeft(ByteReader& reader)
    {
        reader.Skip(4);
        Union = reader.Read<uint32_t>();
        Guild = reader.Read<uint32_t>();
    }
    uint32_t Union, Guild;
};

// The player's guild would like to join an alliance, or another one his.
struct UnionApplication
{
    static constexpr uint16_t Identifier = 24624;
    explicit UnionApplication(ByteReader& reader);
    uint32_t Applicant, Guild, Union;
    ConsortiaResult Given; // when it is the player's own
};

struct UnionApplicationAnswer
{
    static constexpr uint16_t Identifier = 24625;
    explicit UnionApplicationAnswer(ByteReader& reader);
    uint32_t Applicant, Guild;
    ConsortiaResult Given;
};

// The player invites a guild into his alliance, or his own is invited.
struct UnionInvitation
{
    static constexpr uint16_t Identifier = 24626;
    explicit UnionInvitation(ByteReader& reader);
    uint32_t Inviter, Guild, Union;
    ConsortiaResult Given; // when it is the player's own
};

struct UnionInvitationAnswer
{
    static constexpr uint16_t Identifier = 24627;
    explicit UnionInvitationAnswer(ByteReader& reader);
    uint32_t Guild;
    ConsortiaResult Given;
};
