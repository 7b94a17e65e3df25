#pragma once

#include "records/ConsortiaRecords.h"

// Guilds that belong together: an alliance. Which ones, each guild knows.
struct UnionRecord
{
    void Pass(auto& fields) { fields(Id, As::Name(Name), Unused{1}, Leader); }

    uint32_t Id = 0;
    std::u16string Name{};
    uint32_t Leader = 0; // the guild that has founded it
};

// The player asks for news of an alliance.
struct UnionRequest
{
    static constexpr uint16_t Identifier = 24602;
    void Pass(auto& fields) { fields(As::Union(Union)); }

    uint32_t Union = 0;
};

struct UnionList
{
    static constexpr uint16_t Identifier = 24603;
    void Pass(auto& fields) { fields(As::Count<uint32_t>(Entries), Unused{1}, Entries); }

    std::vector<UnionRecord> Entries{};
};

// The chairman of a guild wants something, and the server says the same with its result.

// A guild leaves, or is sent away.
struct UnionGuildLeft
{
    static constexpr uint16_t Identifier = 24613;
    void Pass(auto& fields) { fields(As::Union(Union), As::Guild(Guild), As::OwnRole(By)); }

    uint32_t Union = 0, Guild = 0, By = 0;
};

using UnionFounding = FoundingRecord<24623>;

// One would like to join.
struct UnionApplication
{
    static constexpr uint16_t Identifier = 24624;
    void Pass(auto& fields)
    {
        fields(As::OwnRole(Applicant), As::Guild(Guild), As::Union(Union), Unused{4}, As::OneOf(Given, {0}), Unused{3});
    }

    uint32_t Applicant = 0, Guild = 0, Union = 0;
    ConsortiaResult Given{};
};

struct UnionApplicationAnswer
{
    static constexpr uint16_t Identifier = 24625;
    void Pass(auto& fields)
    {
        fields(As::OwnRole(By), As::OtherRole(Applicant), As::Guild(Guild), As::Union(Union),
               As::OneOf(Given, {uint64_t(ConsortiaResult::AppliedToUnion),
                                 uint64_t(ConsortiaResult::UnionApplicationRefused)}),
               Unused{3});
    }

    uint32_t By = 0, Applicant = 0, Guild = 0, Union = 0;
    ConsortiaResult Given{};
};

// One is invited.
struct UnionInvitation
{
    static constexpr uint16_t Identifier = 24626;
    void Pass(auto& fields)
    {
        fields(As::OwnRole(Inviter), Unused{64}, As::Guild(Guild), As::Union(Union), Unused{4}, As::OneOf(Given, {0}),
               Unused{3});
    }

    uint32_t Inviter = 0, Guild = 0, Union = 0;
    ConsortiaResult Given{};
};

struct UnionInvitationAnswer
{
    static constexpr uint16_t Identifier = 24627;
    void Pass(auto& fields)
    {
        fields(As::OtherRole(Inviter), Unused{4}, As::Guild(Guild), As::Union(Union),
               As::OneOf(Given,
                         {uint64_t(ConsortiaResult::GuildInvited), uint64_t(ConsortiaResult::GuildInvitationRefused)}),
               Unused{3});
    }

    uint32_t Inviter = 0, Guild = 0, Union = 0;
    ConsortiaResult Given{};
};
