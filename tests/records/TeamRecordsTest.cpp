/*
 * Checks the bytes of the records about teams: members, applications, invitations, leaders, modes
 * and following. A member and an applicant recur inside larger records, so each exists once as
 * text and once as a function that builds the value. Their numbers, such as 0x31 and 0x63, lie
 * apart from the small ones of the records around them, which shows when an inner field lands in
 * an outer one. A change to either form needs the same change in the other.
 */
#include "records/TeamRecords.h"
#include "tests/records/LookBytes.h"
#include "tests/records/RecordBytes.h"

namespace
{
// LookBytes is joined to the name without a blank, so it has to end with one. Otherwise its last
// field and 41:64 would be parsed as a single field of 64 bytes.
const std::string Member = "31000000 -4 02 04 08 63 35 -1 " + LookBytes + "41:64 -2";
const std::string Applicant = "31000000 32000000 02 04 08 63 41:64";

// Fills what members and applicants have in common. It works for a type with these four fields;
// the callers add the rest, such as Line or Object.
template <typename Who>
Who MakeWho()
{
    Who who;
    who.Role = 0x31;
    who.Look = {.Sex = 2, .Race = 4, .Job = 8};
    who.Level = 0x63;
    who.Name = u"A";
    return who;
}

TeamMember MakeMember()
{
    TeamMember member = MakeWho<TeamMember>();
    member.Line = 0x35;
    member.Parts = MakeLook();
    return member;
}

// Together with the shared fields this gives 76 bytes: role and object with 4 each, three for the
// look, one for the level and 64 for the name.
TeamApplicant MakeApplicant()
{
    TeamApplicant applicant = MakeWho<TeamApplicant>();
    applicant.Object = 0x32;
    return applicant;
}
}

TEST(TeamRecords, HaveTheirBytes)
{
    // The name comes behind leader and both modes, not after the Id as in the initializer. The 01
    // behind it counts the members.
    ExpectBytes("01000000 02000000 03 02 43:64 01 -1 " + Member, TeamNotice{{.Id = 1,
                                                                             .Name = u"C",
                                                                             .Leader = 2,
                                                                             .CommonMode = 3,
                                                                             .Pick = TeamPick::Random,
                                                                             .Members = {MakeMember()}}});
    ExpectBytes("01000000 " + Applicant, TeamApplicationNotice{.Team = 1, .Applicant = MakeApplicant()});
    ExpectBytes("-4 01000000 02", TeamLevelChange{.Role = 1, .New = 2});
    // One more unread byte than in TeamLevelChange, although both carry a role and a small number.
    ExpectBytes("-4 01000000 -1 02", TeamLineChange{.Role = 1, .New = 2});
    ExpectBytes("-4 01000000 " + LookBytes, TeamLookChange{.Role = 1, .New = MakeLook()});
    ExpectBytes("01000000 42:64", CreateTeamRequest{.Role = 1, .Name = u"B"});
    ExpectBytes("01000000 02000000 03 -1 44:64", TeamCreated{.Team = 1, .Leader = 2, .Given = 3, .Name = u"D"});
    ExpectBytes("01000000 42:64", RenameTeamRequest{.Role = 1, .Name = u"B"});
    ExpectBytes("-8 01 -1 42:64", TeamRenamed{.Given = 1, .Name = u"B"});
    ExpectBytes("01000000", LeaveTeamRequest{.Role = 1});
    ExpectBytes("01000000 02000000 03 -3 04000000", TeamMemberLeft{.Team = 1, .Role = 2, .Given = 3, .NewLeader = 4});
    // The applicant lies between two gaps of four bytes, so the member's name starts at 4+76+4 =
    // 84.
    ExpectBytes("-4 " + Applicant + " -4 42:64", TeamApplication{.Applicant = MakeApplicant(), .Member = u"B"});
    // The result is read from behind 72 bytes that nobody reads; on writing they are zeros.
    ExpectBytes("-72 01", TeamApplicationSent{.Given = 1});
    ExpectBytes("01000000 02000000 03000000 02 -3",
                ApplicantAnswerRequest{.Team = 1, .Leader = 2, .Applicant = 3, .Answer = 2});
    // The applicant comes back as a full member, with line and parts, and not in the short form of
    // the application.
    ExpectBytes("01000000 -4 02 -3 " + Member, TeamApplicationAnswer{.Team = 1, .Given = 2, .Applicant = MakeMember()});
    // The answer comes first here, ahead of the inviter and the three names. Three different
    // letters show which name is which.
    ExpectBytes("02 -7 01000000 42:64 43:64 44:64", TeamInvitation{.Given = TeamInvitation::Answer::Refused,
                                                                   .Inviter = 1,
                                                                   .InviterName = u"B",
                                                                   .InvitedName = u"C",
                                                                   .TeamName = u"D"});
    ExpectBytes("01000000 02000000 03 -3 " + Member,
                TeamInvitationAnswer{.Team = 1, .Leader = 2, .Given = 3, .Invited = MakeMember()});
    ExpectBytes("01000000 02000000", TransferLeaderRequest{.Leader = 1, .Member = 2});
    ExpectBytes("-8 01000000 02", TeamLeaderChanged{.Leader = 1, .Given = 2});
    ExpectBytes("01000000 02000000", KickMemberRequest{.Leader = 1, .Member = 2});
    ExpectBytes("01000000 -4 02000000 03", TeamMemberKicked{.Team = 1, .Role = 2, .Given = 3});
    ExpectBytes("01000000 02 -3", CommonModeRequest{.Leader = 1, .Mode = 2});
    ExpectBytes("-8 01 02", TeamCommonModeChanged{.New = 1, .Given = 2});
    ExpectBytes("01000000 02 -3", PickModeRequest{.Leader = 1, .Mode = TeamPick::Random});
    ExpectBytes("-8 01 02", TeamPickModeChanged{.New = TeamPick::Turn, .Given = 2});
    ExpectBytes("01000000 02000000", ForgetApplicantsRequest{.Team = 1, .Leader = 2});
    ExpectBytes("01000000 02000000", TeamMapChange{.Role = 1, .New = 2});
    ExpectBytes("-4 01000000 02000000 -4 43:64", NearbyTeam{.Leader = 1, .Role = 2, .Name = u"C"});
    ExpectBytes("01000000", FollowRequest{.Leader = 1});
    ExpectBytes("01000000 02000000 01 -3", FollowAnswer{.Leader = 1, .Role = 2, .Accepts = true});
    ExpectBytes("01000000 02000000", FollowRefusal{.Leader = 1, .Role = 2});
    // Without fields the message is just its header, and reading it must still give a record.
    ExpectBytes("", StopFollowingRequest());
    ExpectBytes("04", FollowNotice{.Now = FollowNotice::State::Ends});
}
