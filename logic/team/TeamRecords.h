#pragma once

#include "core/message/ReadName.h"
#include "core/message/RoleRecord.h"

#include <optional>

// One of the player's team, by his role: he keeps that on all maps and lines. His face is only known while he is in
// view.
struct TeamMember : RoleRecord
{
    TeamMember() = default;
    explicit TeamMember(ByteReader& reader);
    static constexpr size_t NameUnits = 32; // also of teams
    bool IsOnline() const { return Line != 0; }

    uint32_t Role = 0;
    uint8_t Line = 0; // 0: he is away
    std::optional<uint16_t> Map;
};

// Who gets the things that are found.
enum class TeamPick : uint8_t
{
    Free, // who comes first
    Turn,
    Random
};

struct TeamInfo
{
    static constexpr size_t MostMembers = 5;

    uint32_t Id = 0; // 0 for none
    std::u16string Name;
    uint32_t Leader = 0; // a role
    uint8_t CommonMode = 0;
    TeamPick Pick{};
    std::vector<TeamMember> Members; // the player is one of them
};

struct TeamNotice
{
    static constexpr uint16_t Identifier = 24400;
    explicit TeamNotice(ByteReader& reader);
    TeamInfo Team;
};

// A member, and one thing about him that has changed.
template <uint16_t Number, typename Value, size_t Place = 12>
struct TeamMemberChange
{
    static constexpr uint16_t Identifier = Number;
    explicit TeamMemberChange(ByteReader& reader)
    {
        reader.Skip(8);
        Role = reader.Read<uint32_t>();
        reader.Skip(Place - reader.GetPosition());
        if constexpr (std::is_same_v<Value, AvatarParts>)
        {
            reader.ReadInto(std::span(New));
        }
        else
        {
            New = reader.Read<Value>();
        }
    }
    uint32_t Role;
    Value New;
};
using TeamLevelChange = TeamMemberChange<24402, uint8_t>;
using TeamLineChange = TeamMemberChange<24403, uint8_t, 13>;
using TeamLookChange = TeamMemberChange<24404, AvatarParts>;

struct TeamMapChange
{
    static constexpr uint16_t Identifier = 24428;
    explicit TeamMapChange(ByteReader& reader)
    {
        reader.Skip(4);
        Role = reader.Read<uint32_t>();
        New = uint16_t(reader.Read<uint32_t>());
    }
    uint32_t Role;
    uint16_t New;
};

// What becomes of a wish about the team, or of somebody in it. The player reads a text for most results.
using TeamResult = uint8_t;

struct TeamCreated
{
    static constexpr uint16_t Identifier = 24406;
    static constexpr TeamResult Done = 2;
    explicit TeamCreated(ByteReader& reader);
    uint32_t Team, Leader;
    TeamResult Given;
    std::u16string Name;
};

struct TeamRenamed
{
    static constexpr uint16_t Identifier = 24408;
    static constexpr TeamResult Done = 11;
    explicit TeamRenamed(ByteReader& reader);
    TeamResult Given;
    std::u16string Name;
};

struct TeamMemberLeft
{
    static constexpr uint16_t Identifier = 24410;
    static constexpr TeamResult Done = 21, LeaderLeft = 22, LeaderGone = 23;
    explicit TeamMemberLeft(ByteReader& reader);
    uint32_t Team, Role;
    TeamResult Given;
    uint32_t NewLeader; // when the leader has left
};

struct TeamLeaderChanged
{
    static constexpr uint16_t Identifier = 24418;
    static constexpr TeamResult Done = 61;
    explicit TeamLeaderChanged(ByteReader& reader);
    uint32_t Leader;
    TeamResult Given;
};

struct TeamMemberKicked
{
    static constexpr uint16_t Identifier = 24420;
    static constexpr TeamResult Done = 71;
    explicit TeamMemberKicked(ByteReader& reader);
    uint32_t Team, Role;
    TeamResult Given;
};

template <uint16_t Number, typename Mode, TeamResult Success>
struct TeamModeChanged
{
    static constexpr uint16_t Identifier = Number;
    static constexpr TeamResult Done = Success;
    explicit TeamModeChanged(ByteReader& reader)
    {
        reader.Skip(12);
        New = reader.Read<Mode>();
        Given = reader.Read<TeamResult>();
    }
    Mode New;
    TeamResult Given;
};
using TeamCommonModeChanged = TeamModeChanged<24422, uint8_t, 81>;
using TeamPickModeChanged = TeamModeChanged<24424, TeamPick, 91>;

// Somebody would like the player to join him. It goes back with the answer.
struct TeamInvitation
{
    static constexpr uint16_t Identifier = 24415;
    explicit TeamInvitation(ByteReader& reader);
    uint32_t Inviter; // a role
    std::u16string InviterName, InvitedName, TeamName;
};

// What he says whom the player has invited, and who he is.
struct TeamInvitationAnswer
{
    static constexpr uint16_t Identifier = 24416;
    static constexpr TeamResult Joined = 51, TeamFormed = 52, Refused = 53, HasTeam = 54, NotThere = 55;
    explicit TeamInvitationAnswer(ByteReader& reader);
    uint32_t Team, Leader;
    TeamResult Given;
    TeamMember Invited;
};

// Somebody would like to join.
struct TeamApplicant : RoleRecord
{
    TeamApplicant() = default;
    explicit TeamApplicant(ByteReader& reader);
    uint32_t Role = 0;
};

struct TeamApplication
{
    static constexpr uint16_t Identifier = 24411;
    explicit TeamApplication(ByteReader& reader)
    {
        reader.Skip(8);
        Applicant = TeamApplicant(reader);
    }
    TeamApplicant Applicant;
};

// The same for a team that he has applied to before.
struct TeamApplicationNotice
{
    static constexpr uint16_t Identifier = 24401;
    explicit TeamApplicationNotice(ByteReader& reader)
    {
        reader.Skip(4);
        Team = reader.Read<uint32_t>();
        Applicant = TeamApplicant(reader);
    }
    uint32_t Team;
    TeamApplicant Applicant;
};

// Why the player cannot apply there, or that he has.
struct TeamApplicationSent
{
    static constexpr uint16_t Identifier = 24412;
    explicit TeamApplicationSent(ByteReader& reader)
    {
        reader.Skip(76);
        Given = reader.Read<TeamResult>();
    }
    TeamResult Given;
};

// The leader has answered him.
struct TeamApplicationAnswer
{
    static constexpr uint16_t Identifier = 24414;
    static constexpr TeamResult Joined = 41;
    explicit TeamApplicationAnswer(ByteReader& reader);
    uint32_t Team;
    TeamResult Given;
    TeamMember Applicant;
};

// Another player belongs to a team.
struct NearbyTeam
{
    static constexpr uint16_t Identifier = 24429;
    explicit NearbyTeam(ByteReader& reader);
    uint32_t Leader, Role;
    std::u16string Name;
};

// The leader would like all to walk behind him.
struct FollowRequest
{
    static constexpr uint16_t Identifier = 24431;
    explicit FollowRequest(ByteReader& reader)
    {
        reader.Skip(4);
        Leader = reader.Read<uint32_t>();
    }
    uint32_t Leader;
};

struct FollowRefusal
{
    static constexpr uint16_t Identifier = 24432;
    explicit FollowRefusal(ByteReader& reader)
    {
        reader.Skip(4);
        Leader = reader.Read<uint32_t>();
        Role = reader.Read<uint32_t>();
    }
    uint32_t Leader, Role;
};

struct FollowNotice
{
    static constexpr uint16_t Identifier = 24434;
    enum class State : uint8_t
    {
        Begins = 1,
        Fails,
        TooFar,
        Ends
    };
    explicit FollowNotice(ByteReader& reader)
    {
        reader.Skip(4);
        Now = reader.Read<State>();
    }
    State Now;
};
