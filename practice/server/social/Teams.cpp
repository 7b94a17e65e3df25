#include "practice/server/social/Teams.h"

#include "logic/team/TeamRecords.h"
#include "practice/server/Field.h"
#include "practice/server/People.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace
{
constexpr uint32_t Pause = 1000; // before somebody answers
constexpr uint32_t Cranes = 600;
constexpr uint8_t Accepted = 1;

void WriteName(PracticeRecord& record, size_t start, const std::u16string& name)
{
    record.At(start).WriteText16(name, TeamMember::NameUnits);
}
}

PracticeTeams::Team& PracticeTeams::GetTeam()
{
    return Teams[Field.Role];
}

bool PracticeTeams::IsLeader()
{
    return !GetTeam().Members.empty() && GetTeam().Members[0] == Field.Role;
}

bool PracticeTeams::IsMember(uint32_t role)
{
    return std::ranges::find(GetTeam().Members, role) != GetTeam().Members.end();
}

void PracticeTeams::OnPlayerCame()
{
    if (PracticePerson* mei = Field.FindPerson(MeadowPeople::Mei); mei && !IsMember(mei->RoleId))
    {
        TellName(*mei, u"Cranes", mei->RoleId);
    }
    TellTeam(); // also that he has none: he may have left it while he was on the way
}

void PracticeTeams::TellName(const PracticePerson& person, const std::u16string& team, uint32_t leader)
{
    PracticeRecord record(NearbyTeam::Identifier);
    record.At(4).Write(Cranes);
    record.At(8).Write(leader);
    record.At(12).Write(person.RoleId);
    record.At(16).Write(person.Id);
    WriteName(record, 20, team);
    Field.Tell(std::move(record));
}

void PracticeTeams::WriteMember(PracticeRecord& record, size_t start, uint32_t role)
{
    const PracticePerson* person = Field.FindRole(role);
    const PracticeHero& player = Field.GetPlayer();
    const RoleLook& look = person ? person->Role.Look : player.Look;
    record.At(start).Write(role);
    record.At(start + 4).Write(person ? person->Id : Field.PlayerId);
    record.At(start + 8).Write(look.Sex);
    record.At(start + 9).Write(look.Race);
    record.At(start + 10).Write(look.Job);
    record.At(start + 11).Write(person ? person->Role.Level : player.Strength.Level);
    record.At(start + 12).Write(uint8_t(!person || person->IsPresent)); // on the first line
    WriteParts(record.At(start + 14), person ? person->Role.Parts : player.Parts);
    WriteName(record, start + 58, person ? person->Role.Name : Field.Name);
    record.At(start + 124);
}

void PracticeTeams::TellTeam()
{
    constexpr size_t memberSize = 124;
    const Team& team = GetTeam();
    PracticeRecord record(TeamNotice::Identifier);
    record.At(4).Write(team.Id);
    record.At(8).Write(team.Members.empty() ? 0 : team.Members[0]);
    record.At(12).Write(team.CommonMode);
    record.At(13).Write(team.Pick);
    WriteName(record, 14, team.Name);
    record.At(78).Write(uint8_t(team.Members.size()));
    record.At(80);
    for (size_t i = 0; i < team.Members.size(); ++i)
    {
        WriteMember(record, 80 + i * memberSize, team.Members[i]);
    }
    Field.Tell(std::move(record));
    for (const uint32_t role : team.Members)
    {
        PracticeRecord map(TeamMapChange::Identifier);
        map.At(4).Write(role);
        map.At(8).Write(uint32_t(Field.FindRole(role) ? Field.FindRole(role)->Map : Field.GetPlayer().Map));
        Field.Tell(std::move(map));
    }
}

bool PracticeTeams::Invite(const std::u16string& name)
{
    const PracticePerson* person = Field.FindPresent(name);
    if (!person || !GetTeam().Members.empty())
    {
        return false;
    }
    PracticeRecord record(TeamInvitation::Identifier);
    record.At(12).Write(person->RoleId);
    WriteName(record, 16, name);
    WriteName(record, 80, Field.Name);
    WriteName(record, 144, name + u"'s team");
    Field.Tell(std::move(record));
    return true;
}

bool PracticeTeams::Apply(const std::u16string& name)
{
    const PracticePerson* person = Field.FindPresent(name);
    if (!person || !IsLeader() || IsMember(person->RoleId))
    {
        return false;
    }
    PracticeRecord record(TeamApplication::Identifier);
    record.At(8).Write(person->RoleId);
    record.At(12).Write(person->Id);
    record.At(16).Write(person->Role.Look.Sex);
    record.At(17).Write(person->Role.Look.Race);
    record.At(18).Write(person->Role.Look.Job);
    record.At(19).Write(person->Role.Level);
    WriteName(record, 20, name);
    WriteName(record, 88, Field.Name);
    Field.Tell(std::move(record));
    return true;
}

bool PracticeTeams::AskToFollow(const std::u16string& name)
{
    const PracticePerson* person = Field.FindPresent(name);
    const bool isLeader = person && !GetTeam().Members.empty() && GetTeam().Members[0] == person->RoleId;
    if (isLeader)
    {
        PracticeRecord record(FollowRequest::Identifier);
        record.At(4).Write(person->RoleId);
        Field.Tell(std::move(record));
    }
    return isLeader;
}

void PracticeTeams::Found(const std::u16string& name, uint32_t leader)
{
    GetTeam() = {.Id = ++LastTeam, .Name = name, .Members = {leader}};
}

// Who is in a team already, or is not there, says so.
void PracticeTeams::OnInvited(const std::u16string& name)
{
    using Notice = TeamInvitationAnswer;
    const PracticePerson* person = Field.FindPresent(name);
    const bool isNew = GetTeam().Members.empty();
    const TeamResult result = !person                           ? Notice::NotThere
                              : person->Id == MeadowPeople::Mei ? Notice::HasTeam
                              : isNew                           ? Notice::TeamFormed
                                                                : Notice::Joined;
    if (result == Notice::TeamFormed)
    {
        Found(Field.Name + u"'s team", Field.Role);
    }
    const bool joins = result == Notice::TeamFormed || result == Notice::Joined;
    if (joins)
    {
        GetTeam().Members.push_back(person->RoleId);
    }
    PracticeRecord record(Notice::Identifier);
    record.At(4).Write(GetTeam().Id);
    record.At(8).Write(Field.Role);
    record.At(12).Write(result);
    if (person)
    {
        WriteMember(record, 16, person->RoleId);
    }
    else
    {
        WriteName(record, 74, name);
        record.At(140);
    }
    Field.Tell(std::move(record));
    if (joins)
    {
        TellTeam();
    }
}

void PracticeTeams::OnInvitationAnswered(bool accepts, uint32_t inviter)
{
    const PracticePerson* person = Field.FindRole(inviter);
    if (accepts && person && GetTeam().Members.empty())
    {
        Found(person->Role.Name + u"'s team", inviter);
        GetTeam().Members.push_back(Field.Role);
        TellTeam();
    }
}

// Only Mei has a team, and she likes company.
void PracticeTeams::OnApplied(const std::u16string& name)
{
    constexpr TeamResult asked = 30, hasNoTeam = 31;
    const PracticePerson* person = Field.FindPresent(name);
    const bool isMei = person && person->Id == MeadowPeople::Mei;
    PracticeRecord record(TeamApplicationSent::Identifier);
    record.At(76).Write(isMei ? asked : hasNoTeam);
    record.At(80);
    Field.Tell(std::move(record));
    if (isMei)
    {
        Field.Later(Pause,
                    [this, leader = person->RoleId]
                    {
                        if (!GetTeam().Members.empty())
                        {
                            return; // he has found another one
                        }
                        Found(u"Cranes", leader);
                        Join(Field.Role);
                    });
    }
}

// He has applied.
void PracticeTeams::Join(uint32_t role)
{
    GetTeam().Members.push_back(role);
    PracticeRecord record(TeamApplicationAnswer::Identifier);
    record.At(4).Write(GetTeam().Id);
    record.At(12).Write(TeamApplicationAnswer::Joined);
    WriteMember(record, 16, role);
    Field.Tell(std::move(record));
    TellTeam();
}

// A team without the player is forgotten.
void PracticeTeams::Leave(uint32_t role, bool isKicked)
{
    Team& team = GetTeam();
    const bool wasLeader = !team.Members.empty() && team.Members[0] == role;
    if (!std::erase(team.Members, role))
    {
        return;
    }
    PracticeRecord record(isKicked ? TeamMemberKicked::Identifier : TeamMemberLeft::Identifier);
    record.At(4).Write(team.Id);
    record.At(isKicked ? 12 : 8).Write(role);
    if (isKicked)
    {
        record.At(16).Write(TeamMemberKicked::Done);
    }
    else
    {
        record.At(12).Write(wasLeader ? TeamMemberLeft::LeaderLeft : TeamMemberLeft::Done);
    }
    record.At(isKicked ? 20 : 16).Write(team.Members.empty() ? 0 : team.Members[0]);
    Field.Tell(std::move(record));
    if (role == Field.Role)
    {
        team = {};
        Follow(false);
    }
    else if (PracticePerson* person = IsFollowed ? Field.FindRole(role) : nullptr)
    {
        Field.GoOnLater(*person); // her own way again
    }
}

void PracticeTeams::SetLeader(uint32_t role)
{
    std::vector<uint32_t>& members = GetTeam().Members;
    std::rotate(members.begin(), std::ranges::find(members, role), members.end());
    PracticeRecord record(TeamLeaderChanged::Identifier);
    record.At(12).Write(role);
    record.At(16).Write(TeamLeaderChanged::Done);
    record.At(20);
    Field.Tell(std::move(record));
}

void PracticeTeams::ChangeMode(uint16_t answer, uint8_t Team::*mode, uint8_t value)
{
    GetTeam().*mode = value;
    PracticeRecord record(answer);
    record.At(12).Write(value);
    record.At(13).Write(answer == TeamPickModeChanged::Identifier ? TeamPickModeChanged::Done
                                                                  : TeamCommonModeChanged::Done);
    record.At(16);
    Field.Tell(std::move(record));
}

// Whoever leads goes on as he likes; the others come along. Those who follow the player have nothing else to do.
void PracticeTeams::Follow(bool isOn)
{
    if (isOn || !GetTeam().Members.empty())
    {
        PracticeRecord record(FollowNotice::Identifier);
        record.At(4).Write(isOn ? FollowNotice::State::Begins : FollowNotice::State::Ends);
        record.At(8);
        Field.Tell(std::move(record));
    }
    if (std::exchange(IsFollowed, isOn && IsLeader()) && !IsFollowed)
    {
        for (auto& [id, figure] : Field.Figures)
        {
            Field.GoOnLater(*figure);
        }
    }
}

void PracticeTeams::OnPlayerWalked()
{
    constexpr float stretch = 2;
    const uint64_t now = Field.Server.GetTime();
    float distance = 0;
    for (const uint32_t role : IsFollowed ? GetTeam().Members : std::vector<uint32_t>())
    {
        PracticePerson* person = Field.FindRole(role);
        distance += stretch;
        if (person && glm::distance(person->GetGoal(), Field.GetPlayer().Place) > distance + stretch)
        {
            const glm::vec2 way = glm::normalize(person->GetGoal() - Field.GetPlayer().Place);
            Field.Stop(*person);
            person->WalkTo(Field.GetPlayer().Place + way * distance, now);
            Field.TellWalk(*person);
        }
    }
}

void PracticeTeams::OnRequest(const NetMessage& request)
{
    const auto readRole = [&](size_t offset) { return request.GetReader(offset).Read<uint32_t>(); };
    const auto readByte = [&](size_t offset) { return request.GetReader(offset).Read<uint8_t>(); };
    const auto readName = [&](size_t offset) { return request.GetReader(offset).ReadText16(TeamMember::NameUnits); };
    switch (request.GetIdentifier())
    {
    case 24405:
        if (GetTeam().Members.empty())
        {
            Found(readName(8), Field.Role);
            PracticeRecord record(TeamCreated::Identifier);
            record.At(4).Write(GetTeam().Id);
            record.At(8).Write(Field.Role);
            record.At(12).Write(TeamCreated::Done);
            WriteName(record, 14, GetTeam().Name);
            Field.Tell(std::move(record));
        }
        return;
    case 24409: return Leave(Field.Role, false);
    case 24411: return OnApplied(readName(88));
    case 24415:
        return readByte(4) == 0 ? Field.Later(Pause, [this, name = readName(80)] { OnInvited(name); })
                                : OnInvitationAnswered(readByte(4) == Accepted, readRole(12));
    case 24432: return readByte(12) == Accepted ? Follow(true) : void();
    case 24433: return Follow(false);
    default: break;
    }
    if (!IsLeader())
    {
        return;
    }
    switch (request.GetIdentifier())
    {
    case 24407:
    {
        GetTeam().Name = readName(8);
        PracticeRecord record(TeamRenamed::Identifier);
        record.At(12).Write(TeamRenamed::Done);
        WriteName(record, 14, GetTeam().Name);
        return Field.Tell(std::move(record));
    }
    case 24413:
    {
        const uint32_t role = readRole(12);
        if (!Field.FindRole(role) || IsMember(role) || readByte(16) != Accepted)
        {
            return;
        }
        return Join(role);
    }
    case 24417: return IsMember(readRole(8)) ? SetLeader(readRole(8)) : void();
    case 24419: return Leave(readRole(8), true);
    case 24421: return ChangeMode(TeamCommonModeChanged::Identifier, &Team::CommonMode, readByte(8));
    case 24423: return ChangeMode(TeamPickModeChanged::Identifier, &Team::Pick, readByte(8));
    case 24431: return Field.Later(Pause, [this] { Follow(GetTeam().Members.size() > 1); });
    default: return;
    }
}
