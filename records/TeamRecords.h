#pragma once

#include "records/RoleRecord.h"

#include <optional>

// One of the player's team, by his role: he keeps that on all maps and lines. His face is only known while he is in
// view.
struct TeamMember : RoleRecord
{
    TeamMember() { Look.Face = 1; }
    bool IsOnline() const { return Line != 0; }
    void Pass(auto& fields)
    {
        fields(Role, Unused{4}, Look.Sex, Look.Race, Look.Job, Level, Line, Unused{1}, Parts, As::Name(Name),
               Unused{2});
    }

    uint32_t Role = 0;
    uint8_t Line = 0; // 0: he is away
    std::optional<uint16_t> Map;
};

// The member who gets a thing that is found.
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
    std::u16string Name{};
    uint32_t Leader = 0; // a role
    uint8_t CommonMode = 0;
    TeamPick Pick{};
    std::vector<TeamMember> Members{}; // the player is one of them
};

struct TeamNotice
{
    static constexpr uint16_t Identifier = 24400;
    void Pass(auto& fields)
    {
        fields(Team.Id, Team.Leader, Team.CommonMode, Team.Pick, As::Name(Team.Name), As::Count<uint8_t>(Team.Members),
               Unused{1}, Team.Members);
    }

    TeamInfo Team;
};

// A member, and one thing about him that has changed.
template <uint16_t Number, typename Value, size_t Before = 0>
struct TeamMemberChange
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Unused{4}, Role, Unused{Before}, New); }

    uint32_t Role = 0;
    Value New{};
};
using TeamLevelChange = TeamMemberChange<24402, uint8_t>;
using TeamLineChange = TeamMemberChange<24403, uint8_t, 1>;
using TeamLookChange = TeamMemberChange<24404, AvatarParts>;

struct TeamMapChange
{
    static constexpr uint16_t Identifier = 24428;
    void Pass(auto& fields) { fields(Role, New, Unused{2}); }

    uint32_t Role = 0;
    uint16_t New = 0;
};

// What becomes of a wish about the team, or of somebody in it. The player reads a text for most results.
using TeamResult = uint8_t;

struct TeamCreated
{
    static constexpr uint16_t Identifier = 24406;
    static constexpr TeamResult Done = 2;
    void Pass(auto& fields) { fields(Team, Leader, Given, Unused{1}, As::Name(Name)); }

    uint32_t Team = 0, Leader = 0;
    TeamResult Given = Done;
    std::u16string Name{};
};

struct TeamRenamed
{
    static constexpr uint16_t Identifier = 24408;
    static constexpr TeamResult Done = 11;
    void Pass(auto& fields) { fields(Unused{8}, Given, Unused{1}, As::Name(Name)); }

    TeamResult Given = Done;
    std::u16string Name{};
};

struct TeamMemberLeft
{
    static constexpr uint16_t Identifier = 24410;
    static constexpr TeamResult Done = 21, LeaderLeft = 22, LeaderGone = 23;
    void Pass(auto& fields) { fields(Team, Role, Given, Unused{3}, NewLeader); }

    uint32_t Team = 0, Role = 0;
    TeamResult Given = Done;
    uint32_t NewLeader = 0; // when the leader has left
};

struct TeamLeaderChanged
{
    static constexpr uint16_t Identifier = 24418;
    static constexpr TeamResult Done = 61;
    void Pass(auto& fields) { fields(Unused{8}, Leader, Given); }

    uint32_t Leader = 0;
    TeamResult Given = Done;
};

struct TeamMemberKicked
{
    static constexpr uint16_t Identifier = 24420;
    static constexpr TeamResult Done = 71;
    void Pass(auto& fields) { fields(Team, Unused{4}, Role, Given); }

    uint32_t Team = 0, Role = 0;
    TeamResult Given = Done;
};

template <uint16_t Number, typename Mode, TeamResult Success>
struct TeamModeChanged
{
    static constexpr uint16_t Identifier = Number;
    static constexpr TeamResult Done = Success;
    void Pass(auto& fields) { fields(Unused{8}, New, Given); }

    Mode New{};
    TeamResult Given = Done;
};
using TeamCommonModeChanged = TeamModeChanged<24422, uint8_t, 81>;
using TeamPickModeChanged = TeamModeChanged<24424, TeamPick, 91>;

// Somebody would like another one to join him. It goes back with the answer.
struct TeamInvitation
{
    static constexpr uint16_t Identifier = 24415;
    enum class Answer : uint8_t
    {
        None,
        Accepted,
        Refused
    };
    void Pass(auto& fields)
    {
        fields(As::Between(Given, 0, 2), Unused{7}, As::OtherRole(Inviter), As::Name(InviterName),
               As::Name(InvitedName), As::Name(TeamName));
    }

    Answer Given{};
    uint32_t Inviter = 0; // a role
    std::u16string InviterName{}, InvitedName{}, TeamName{};
};

// What he says whom the player has invited, and who he is.
struct TeamInvitationAnswer
{
    static constexpr uint16_t Identifier = 24416;
    static constexpr TeamResult Joined = 51, TeamFormed = 52, Refused = 53, HasTeam = 54, NotThere = 55;
    void Pass(auto& fields) { fields(Team, Leader, Given, Unused{3}, Invited); }

    uint32_t Team = 0, Leader = 0;
    TeamResult Given = 0;
    TeamMember Invited{};
};

// Somebody would like to join.
struct TeamApplicant : RoleRecord
{
    TeamApplicant() { Look.Face = 1; }
    void Pass(auto& fields)
    {
        fields(As::OwnRole(Role), As::OwnObject(Object), As::OneOf(Look.Sex, {1, 2}), As::OneOf(Look.Race, {1, 2, 4}),
               As::OneOf(Look.Job, {1, 2, 4, 8}), As::Between(Level, 1, 100), As::Name(Name));
    }

    uint32_t Role = 0, Object = 0; // that he is on his map
};

struct TeamApplication
{
    static constexpr uint16_t Identifier = 24411;
    void Pass(auto& fields) { fields(Unused{4}, Applicant, Unused{4}, As::Name(Member)); }

    TeamApplicant Applicant;
    std::u16string Member{}; // whom he asks
};

// The same for a team that he has applied to before.
struct TeamApplicationNotice
{
    static constexpr uint16_t Identifier = 24401;
    void Pass(auto& fields) { fields(Team, Applicant); }

    uint32_t Team = 0;
    TeamApplicant Applicant;
};

// Why the player cannot apply there, or that he has.
struct TeamApplicationSent
{
    static constexpr uint16_t Identifier = 24412;
    static constexpr TeamResult Asked = 30, HasNoTeam = 31;
    void Pass(auto& fields) { fields(Unused{72}, Given); }

    TeamResult Given = Asked;
};

// The leader has answered him.
struct TeamApplicationAnswer
{
    static constexpr uint16_t Identifier = 24414;
    static constexpr TeamResult Joined = 41;
    void Pass(auto& fields) { fields(Team, Unused{4}, Given, Unused{3}, Applicant); }

    uint32_t Team = 0;
    TeamResult Given = Joined;
    TeamMember Applicant{};
};

// Another player belongs to a team.
struct NearbyTeam
{
    static constexpr uint16_t Identifier = 24429;
    void Pass(auto& fields) { fields(Unused{4}, Leader, Role, Unused{4}, As::LastName(Name)); }

    uint32_t Leader = 0, Role = 0;
    std::u16string Name{};
};

// The leader would like all to walk behind him.
struct FollowRequest
{
    static constexpr uint16_t Identifier = 24431;
    void Pass(auto& fields) { fields(As::OwnRole(Leader)); }

    uint32_t Leader = 0;
};

struct FollowAnswer
{
    static constexpr uint16_t Identifier = 24432;
    void Pass(auto& fields) { fields(As::OtherRole(Leader), As::OwnRole(Role), Accepts, Unused{3}); }

    uint32_t Leader = 0, Role = 0;
    bool Accepts = false;
};

// What the leader hears of a member who would rather not.
struct FollowRefusal
{
    static constexpr uint16_t Identifier = 24432;
    void Pass(auto& fields) { fields(Leader, Role); }

    uint32_t Leader = 0, Role = 0;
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
    void Pass(auto& fields) { fields(Now); }

    State Now{};
};

// What the player asks of the server.
template <uint16_t Number>
struct TeamNameRequest
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(As::OwnRole(Role), As::Name(Name)); }

    uint32_t Role = 0;
    std::u16string Name{};
};
using CreateTeamRequest = TeamNameRequest<24405>;
using RenameTeamRequest = TeamNameRequest<24407>;

struct LeaveTeamRequest
{
    static constexpr uint16_t Identifier = 24409;
    void Pass(auto& fields) { fields(As::OwnRole(Role)); }

    uint32_t Role = 0;
};

template <uint16_t Number>
struct TeamMemberRequest
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(As::OwnRole(Leader), As::OtherRole(Member)); }

    uint32_t Leader = 0, Member = 0;
};
using TransferLeaderRequest = TeamMemberRequest<24417>;
using KickMemberRequest = TeamMemberRequest<24419>;

struct CommonModeRequest
{
    static constexpr uint16_t Identifier = 24421;
    void Pass(auto& fields) { fields(As::OwnRole(Leader), Mode, Unused{3}); }

    uint32_t Leader = 0;
    uint8_t Mode = 0;
};

struct PickModeRequest
{
    static constexpr uint16_t Identifier = 24423;
    void Pass(auto& fields) { fields(As::OwnRole(Leader), As::Between(Mode, 0, 2), Unused{3}); }

    uint32_t Leader = 0;
    TeamPick Mode{};
};

struct ApplicantAnswerRequest
{
    static constexpr uint16_t Identifier = 24413;
    void Pass(auto& fields)
    {
        fields(As::Team(Team), As::OwnRole(Leader), As::OtherRole(Applicant), As::OneOf(Answer, {1, 2}), Unused{3});
    }

    uint32_t Team = 0, Leader = 0, Applicant = 0;
    uint8_t Answer = 1; // he is welcome, or not
};

struct ForgetApplicantsRequest
{
    static constexpr uint16_t Identifier = 24427;
    void Pass(auto& fields) { fields(As::Team(Team), As::OtherRole(Leader)); }

    uint32_t Team = 0, Leader = 0;
};

struct StopFollowingRequest
{
    static constexpr uint16_t Identifier = 24433;
    void Pass(auto&) {}
};
