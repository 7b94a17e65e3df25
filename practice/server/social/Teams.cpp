/*
 * Runs the team of the player's current role and plays the neighbours who invite, apply, join and
 * follow. An empty member list means that he has no team, and the first member is the leader; the
 * checks for leadership and the messages rest on this order. Found starts a team, members are then
 * added behind the leader, and Leave takes them out. Answers of neighbours come after a pause, so
 * the delayed steps look at the team again. While IsFollowed is set, each walk of the player draws
 * the members after him.
 */
#include "practice/server/social/Teams.h"

#include "practice/server/Field.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"

#include <algorithm>
#include <glm/geometric.hpp>

static constexpr uint32_t Pause = 1000; // before somebody answers

PracticeTeams::PracticeTeams(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeTeams::Create);
    On(&PracticeTeams::Rename);
    On(&PracticeTeams::OnLeft);
    On(&PracticeTeams::OnApplied);
    On(&PracticeTeams::OnApplicationAnswered);
    On(&PracticeTeams::OnInvitation);
    On(&PracticeTeams::SetLeader);
    On(&PracticeTeams::Kick);
    On(&PracticeTeams::SetCommonMode);
    On(&PracticeTeams::SetPickMode);
    On(&PracticeTeams::LetFollow);
    On(&PracticeTeams::OnFollowAnswered);
    On(&PracticeTeams::StopFollowing);
}

bool PracticeTeams::IsKnown(const RequestId& id)
{
    return id.What == IdKind::Team && id.Id == GetTeam().Id;
}

PracticeTeams::Team& PracticeTeams::GetTeam()
{
    // The first use by a role makes an empty entry, which counts as no team.
    return Teams[Field.GetRole()];
}

bool PracticeTeams::IsLeader()
{
    return !GetTeam().Members.empty() && GetTeam().Members[0] == Field.GetRole();
}

bool PracticeTeams::IsMember(uint32_t role)
{
    return std::ranges::find(GetTeam().Members, role) != GetTeam().Members.end();
}

void PracticeTeams::OnPlayerCame()
{
    // Mei has her own team as long as she is not in his, so its name is shown beside her.
    if (PracticePerson* mei = Field.Get<PracticeNeighbours>().FindPerson(MeadowPeople::Mei);
        mei && !IsMember(mei->RoleId))
    {
        TellName(*mei, u"Cranes", mei->RoleId);
    }
    TellTeam(); // also that he has none: he may have left it while he was on the way
}

void PracticeTeams::TellName(const PracticePerson& person, const std::u16string& team, uint32_t leader)
{
    Field.Tell(NearbyTeam{.Leader = leader, .Role = person.RoleId, .Name = team});
}

TeamMember PracticeTeams::Describe(uint32_t role)
{
    const PracticePerson* person = Field.Get<PracticeNeighbours>().FindRole(role);
    const PracticeHero& player = Field.GetPlayer();
    TeamMember member;
    // A role that is no neighbour is taken for the player himself, so pass only neighbours or his
    // own role. The assignment fills just the RoleRecord part; role and line follow below.
    static_cast<RoleRecord&>(member) =
        person ? person->Role : RoleRecord{Field.GetName(), player.Strength.Level, player.Look, player.Parts};
    member.Role = role;
    member.Line = !person || person->IsPresent; // the first one
    return member;
}

void PracticeTeams::TellTeam()
{
    const Team& team = GetTeam();
    TeamInfo told = {.Id = team.Id, .Name = team.Name, .CommonMode = team.CommonMode, .Pick = team.Pick, .Members = {}};
    for (const uint32_t role : team.Members)
    {
        told.Members.push_back(Describe(role));
    }
    // 0 stands for no leader, in a team without members.
    told.Leader = team.Members.empty() ? 0 : team.Members[0];
    Field.Tell(TeamNotice{std::move(told)});
    for (const uint32_t role : team.Members)
    {
        Field.Tell(TeamMapChange{role, Field.Get<PracticeNeighbours>().FindRole(role)
                                           ? Field.Get<PracticeNeighbours>().FindRole(role)->Map
                                           : Field.GetPlayer().Map});
    }
}

// Nothing is stored here: the answer brings the inviter's role back through OnInvitation, where
// the conditions are checked again.
bool PracticeTeams::Invite(const std::u16string& name)
{
    const PracticePerson* person = Field.Get<PracticeNeighbours>().FindPresent(name);
    if (!person || !GetTeam().Members.empty())
    {
        return false;
    }
    Field.Tell(TeamInvitation{
        .Inviter = person->RoleId, .InviterName = name, .InvitedName = Field.GetName(), .TeamName = name + u"'s team"});
    return true;
}

bool PracticeTeams::Apply(const std::u16string& name)
{
    const PracticePerson* person = Field.Get<PracticeNeighbours>().FindPresent(name);
    // Only a leader can let somebody in, so nobody applies to a player who merely belongs to a
    // team.
    if (!person || !IsLeader() || IsMember(person->RoleId))
    {
        return false;
    }
    TeamApplicant applicant;
    static_cast<RoleRecord&>(applicant) = person->Role;
    applicant.Role = person->RoleId;
    Field.Tell(TeamApplication{applicant, Field.GetName()});
    return true;
}

bool PracticeTeams::AskToFollow(const std::u16string& name)
{
    const PracticePerson* person = Field.Get<PracticeNeighbours>().FindPresent(name);
    // The player is asked to follow only by the one who leads his team.
    const bool isLeader = person && !GetTeam().Members.empty() && GetTeam().Members[0] == person->RoleId;
    if (isLeader)
    {
        Field.Tell(FollowRequest{person->RoleId});
    }
    return isLeader;
}

void PracticeTeams::Found(const std::u16string& name, uint32_t leader)
{
    // Replaces the whole team, so the modes go back to their defaults too. Callers make sure first
    // that the player has none.
    GetTeam() = {.Id = ++LastTeam, .Name = name, .Members = {leader}};
}

// The answer also tells that the invited person is in a team already, or is not there.
void PracticeTeams::OnInvited(const std::u16string& name)
{
    using Notice = TeamInvitationAnswer;
    const PracticePerson* person = Field.Get<PracticeNeighbours>().FindPresent(name);
    const bool isNew = GetTeam().Members.empty();
    // The order matters: the person is read only once she is known to be present, and Mei refuses
    // before any team is founded for her sake.
    const TeamResult result = !person                           ? Notice::NotThere
                              : person->Id == MeadowPeople::Mei ? Notice::HasTeam
                              : isNew                           ? Notice::TeamFormed
                                                                : Notice::Joined;
    if (result == Notice::TeamFormed)
    {
        // Must come before the invited person is added, so that the player is first and leads, and
        // before the answer, which carries the new id.
        Found(Field.GetName() + u"'s team", Field.GetRole());
    }
    const bool joins = result == Notice::TeamFormed || result == Notice::Joined;
    if (joins)
    {
        GetTeam().Members.push_back(person->RoleId);
    }
    Notice answer{.Team = GetTeam().Id, .Leader = Field.GetRole(), .Given = result, .Invited = {}};
    answer.Invited = person ? Describe(person->RoleId) : answer.Invited;
    // Set last, so that the name is there even for somebody who was not found.
    answer.Invited.Name = name;
    Field.Tell(std::move(answer));
    if (joins)
    {
        TellTeam();
    }
}

void PracticeTeams::OnInvitationAnswered(bool accepts, uint32_t inviter)
{
    const PracticePerson* person = Field.Get<PracticeNeighbours>().FindRole(inviter);
    // The player may have joined another team since the invitation. The inviter need not be
    // present any more, only known.
    if (accepts && person && GetTeam().Members.empty())
    {
        Found(person->Role.Name + u"'s team", inviter);
        // Behind the inviter, who leads.
        GetTeam().Members.push_back(Field.GetRole());
        TellTeam();
    }
}

// Only Mei has a team, and she likes company.
void PracticeTeams::OnApplied(const TeamApplication& application)
{
    const PracticePerson* person = Field.Get<PracticeNeighbours>().FindPresent(application.Member);
    const bool isMei = person && person->Id == MeadowPeople::Mei;
    Field.Tell(TeamApplicationSent{isMei ? TeamApplicationSent::Asked : TeamApplicationSent::HasNoTeam});
    if (isMei)
    {
        // Keeps the role and not the pointer for the time of the pause. The team is founded only
        // then, with Mei in front, because Join needs a team to add to.
        Field.Later(Pause,
                    [this, leader = person->RoleId]
                    {
                        if (!GetTeam().Members.empty())
                        {
                            return; // he has found another one
                        }
                        Found(u"Cranes", leader);
                        Join(Field.GetRole());
                    });
    }
}

// He has applied.
void PracticeTeams::Join(uint32_t role)
{
    // Serves both directions: the player joining Mei, and a neighbour whom he has let into his
    // team.
    GetTeam().Members.push_back(role);
    Field.Tell(TeamApplicationAnswer{.Team = GetTeam().Id, .Applicant = Describe(role)});
    TellTeam();
}

// A team without the player is forgotten.
void PracticeTeams::Leave(uint32_t role, bool isKicked)
{
    Team& team = GetTeam();
    // Must be asked before the erase, which moves the next member to the front. When 7 leaves {7,
    // 8, 9}, 8 leads from then on.
    const bool wasLeader = !team.Members.empty() && team.Members[0] == role;
    // Somebody who is no member leaves nothing behind to tell.
    if (!std::erase(team.Members, role))
    {
        return;
    }
    const uint32_t leader = team.Members.empty() ? 0 : team.Members[0];
    isKicked ? Field.Tell(TeamMemberKicked{.Team = team.Id, .Role = role})
             : Field.Tell(TeamMemberLeft{team.Id, role, wasLeader ? TeamMemberLeft::LeaderLeft : TeamMemberLeft::Done,
                                         leader});
    if (role == Field.GetRole())
    {
        // Emptied before Follow, which then sends no notice that following ends, but still lets
        // the neighbours go if they were following.
        team = {};
        Follow(false);
    }
    else if (PracticePerson* person = IsFollowed ? Field.Get<PracticeNeighbours>().FindRole(role) : nullptr)
    {
        Field.Get<PracticeNeighbours>().GoOnLater(*person); // her own way again
    }
}

void PracticeTeams::Create(const CreateTeamRequest& request)
{
    if (GetTeam().Members.empty())
    {
        Found(request.Name, Field.GetRole());
        Field.Tell(TeamCreated{.Team = GetTeam().Id, .Leader = Field.GetRole(), .Name = request.Name});
    }
}

void PracticeTeams::Rename(const RenameTeamRequest& request)
{
    if (IsLeader())
    {
        GetTeam().Name = request.Name;
        Field.Tell(TeamRenamed{.Name = request.Name});
    }
}

void PracticeTeams::OnLeft(const LeaveTeamRequest&)
{
    Leave(Field.GetRole(), false);
}

void PracticeTeams::Kick(const KickMemberRequest& request)
{
    if (IsLeader())
    {
        Leave(request.Member, true);
    }
}

void PracticeTeams::OnApplicationAnswered(const ApplicantAnswerRequest& request)
{
    constexpr uint8_t welcome = 1;
    const uint32_t role = request.Applicant;
    // Apply keeps no list of applicants, so everything is checked here once more. The test for
    // membership stops a repeated answer from adding somebody twice. Any answer but 1 is a
    // refusal, and nothing is told.
    if (IsLeader() && Field.Get<PracticeNeighbours>().FindRole(role) && !IsMember(role) && request.Answer == welcome)
    {
        Join(role);
    }
}

// The player's invitation, or his answer to one.
void PracticeTeams::OnInvitation(const TeamInvitation& invitation)
{
    // One message serves two purposes: without an answer it is the player's own invitation,
    // otherwise his reply to a neighbour's.
    invitation.Given == TeamInvitation::Answer::None
        ? Field.Later(Pause, [this, name = invitation.InvitedName] { OnInvited(name); })
        : OnInvitationAnswered(invitation.Given == TeamInvitation::Answer::Accepted, invitation.Inviter);
}

void PracticeTeams::SetLeader(const TransferLeaderRequest& request)
{
    if (IsLeader() && IsMember(request.Member))
    {
        std::vector<uint32_t>& members = GetTeam().Members;
        // Turns the list until the new leader is in front, and nobody is lost: with 9 chosen, {7,
        // 8, 9} becomes {9, 7, 8}. The others keep their cyclic order, so the old leader is not
        // always second.
        std::rotate(members.begin(), std::ranges::find(members, request.Member), members.end());
        Field.Tell(TeamLeaderChanged{request.Member});
    }
}

void PracticeTeams::SetCommonMode(const CommonModeRequest& request)
{
    if (IsLeader())
    {
        GetTeam().CommonMode = request.Mode;
        Field.Tell(TeamCommonModeChanged{request.Mode});
    }
}

void PracticeTeams::SetPickMode(const PickModeRequest& request)
{
    if (IsLeader())
    {
        GetTeam().Pick = request.Mode;
        Field.Tell(TeamPickModeChanged{request.Mode});
    }
}

// The leader goes on as he likes; the others come along. Those who follow the player have nothing else to do.
void PracticeTeams::Follow(bool isOn)
{
    // The end is told only to a player who still has a team.
    if (isOn || !GetTeam().Members.empty())
    {
        Field.Tell(FollowNotice{isOn ? FollowNotice::State::Begins : FollowNotice::State::Ends});
    }
    // IsFollowed becomes true only if the player leads; when he follows somebody else, he just
    // gets the notice. The exchange gives the old value and the second test reads the new one, so
    // the loop runs only when following has just stopped.
    if (std::exchange(IsFollowed, isOn && IsLeader()) && !IsFollowed)
    {
        // All neighbours and not only members, since the team may be empty already when Leave
        // comes here.
        for (const auto& [id, figure] : Field.Get<PracticeNeighbours>().GetAll())
        {
            Field.Get<PracticeNeighbours>().GoOnLater(*figure);
        }
    }
}

void PracticeTeams::LetFollow(const FollowRequest&)
{
    if (IsLeader())
    {
        // Counted after the pause. A leader who is alone by then gets the notice that following
        // ends.
        Field.Later(Pause, [this] { Follow(GetTeam().Members.size() > 1); });
    }
}

void PracticeTeams::OnFollowAnswered(const FollowAnswer& answer)
{
    if (answer.Accepts)
    {
        Follow(true);
    }
}

void PracticeTeams::OnPlayerWalked()
{
    constexpr float stretch = 2;
    const uint64_t now = Field.GetServer().GetTime();
    float distance = 0;
    // Without followers the list is empty and nothing happens.
    for (const uint32_t role : IsFollowed ? GetTeam().Members : std::vector<uint32_t>())
    {
        PracticePerson* person = Field.Get<PracticeNeighbours>().FindRole(role);
        // Grows for the player's own entry too. If he is first, the next member keeps a distance
        // of 4 and the one after her 6, so they walk in a row and not on one spot.
        distance += stretch;
        // The goal counts and not the present place, so somebody already on her way to a near spot
        // is not sent again. The extra stretch gives slack: a member who keeps 4 moves only once
        // her goal is more than 6 away.
        if (person && glm::distance(person->GetGoal(), Field.GetPlayer().Place) > distance + stretch)
        {
            // Points from the player to her, so she stays on her side of him. The length is above
            // 4 here, so there is no zero vector to normalize.
            const glm::vec2 way = glm::normalize(person->GetGoal() - Field.GetPlayer().Place);
            Field.Get<PracticeNeighbours>().Stop(*person);
            person->WalkTo(Field.GetPlayer().Place + way * distance, now);
            Field.Get<PracticeNeighbours>().TellWalk(*person);
        }
    }
}
