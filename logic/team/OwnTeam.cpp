/*
 * Keeps the player's team and its applicants as the notices change them. The team exists as long
 * as it has members. Add and AddApplicant turn away a role of 0, anybody who is there already, and
 * whoever would exceed the limit. Changes leave the order alone, so Arrange has to follow them
 * before the lists are shown or positions are counted.
 */
#include "logic/team/OwnTeam.h"

#include "core/message/GameSession.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"

namespace
{
constexpr size_t MostApplicants = 100; // a server could fill the list without end

TeamMember DescribePlayer()
{
    const Player& player = GetMainPlayer();
    TeamMember self;
    self.Role = player.GetRoleId();
    self.Name = player.GetName();
    self.Level = uint8_t(player.GetLevel());
    self.Look = player.GetLook();
    self.Parts = player.GetParts();
    self.Line = CurrentSession.Line;
    self.Map = uint16_t(MapManager::Instance().GetCurMapID());
    return self;
}
}

bool OwnTeam::IsLedByPlayer() const
{
    return Exists() && IsPlayer(Info.Leader);
}

const TeamMember* OwnTeam::Find(uint32_t role) const
{
    const auto found = std::ranges::find(Info.Members, role, &TeamMember::Role);
    return found == Info.Members.end() ? nullptr : &*found;
}

void OwnTeam::Found(uint32_t team, uint32_t leader, const std::u16string& name)
{
    // Replaces the whole of Info, so nothing of a former team remains. The leader is taken as told
    // and need not be the player.
    Info = {.Id = team, .Name = name, .Leader = leader, .Members = {DescribePlayer()}};
}

void OwnTeam::Renew(const TeamInfo& told)
{
    const TeamInfo before = std::exchange(Info, told);
    // The members go in again one by one through Add, which drops empty roles, doubles and those
    // beyond the limit.
    Info.Members.clear();
    for (const TeamMember& member : told.Members)
    {
        Add(member);
    }
    for (TeamMember& member : Info.Members)
    {
        const auto known = std::ranges::find(before.Members, member.Role, &TeamMember::Role);
        // If A was on map 7 and the new list names A and B, A keeps 7 and B has no map until a
        // notice tells it.
        member.Map = known == before.Members.end() ? std::nullopt : known->Map;
    }
}

void OwnTeam::Add(const TeamMember& member)
{
    if (member.Role != 0 && !Find(member.Role) && Info.Members.size() < TeamInfo::MostMembers)
    {
        Info.Members.push_back(member);
    }
}

void OwnTeam::Remove(uint32_t role)
{
    std::erase_if(Info.Members, [role](const TeamMember& member) { return member.Role == role; });
}

bool OwnTeam::HasApplicant(uint32_t role) const
{
    return std::ranges::find(Applicants, role, &TeamApplicant::Role) != Applicants.end();
}

bool OwnTeam::AddApplicant(const TeamApplicant& applicant)
{
    const bool isNew = applicant.Role != 0 && !Find(applicant.Role) && Applicants.size() < MostApplicants &&
                       !HasApplicant(applicant.Role);
    if (isNew)
    {
        Applicants.push_back(applicant);
    }
    return isNew;
}

void OwnTeam::RemoveApplicant(uint32_t role)
{
    std::erase_if(Applicants, [role](const TeamApplicant& applicant) { return applicant.Role == role; });
}

void OwnTeam::Arrange()
{
    std::erase_if(Applicants, [this](const TeamApplicant& applicant) { return Find(applicant.Role); });
    // False sorts before true: the leader if online, others online, the leader if away, others
    // away. Equals keep their order, so places do not jump from one change to the next.
    std::ranges::stable_sort(Info.Members, {},
                             [this](const TeamMember& member)
                             { return std::pair(!member.IsOnline(), member.Role != Info.Leader); });
}
