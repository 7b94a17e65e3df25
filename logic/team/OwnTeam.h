#pragma once

#include "records/TeamRecords.h"

#include <algorithm>

// The player's team, and the applicants who would like to join it. Nobody is in it twice, and no member applies.
class OwnTeam
{
public:
    const TeamInfo& Get() const { return Info; }
    bool Exists() const { return !Info.Members.empty(); }
    bool IsLedByPlayer() const;
    const TeamMember* Find(uint32_t role) const; // null for somebody else

    // With the player alone.
    void Found(uint32_t team, uint32_t leader, const std::u16string& name);
    // As the server has it. On which maps the members are comes in other notices.
    void Renew(const TeamInfo& told);
    void Add(const TeamMember& member);
    void Remove(uint32_t role);
    // A field of TeamInfo.
    template <auto Field>
    void Set(const auto& value)
    {
        Info.*Field = value;
    }
    // A field of TeamMember. False for somebody else.
    template <auto Field>
    bool SetOf(uint32_t role, const auto& value)
    {
        const auto member = std::ranges::find(Info.Members, role, &TeamMember::Role);
        const bool isMember = member != Info.Members.end();
        if (isMember)
        {
            (*member).*Field = value;
        }
        return isMember;
    }

    // In the order in which they came.
    const std::vector<TeamApplicant>& GetApplicants() const { return Applicants; }
    bool HasApplicant(uint32_t role) const;
    bool AddApplicant(const TeamApplicant& applicant); // false when he is there already
    void RemoveApplicant(uint32_t role);
    void ClearApplicants() { Applicants.clear(); }

    // After a change: the leader comes first, members who are away come last, and new members no longer apply.
    void Arrange();

private:
    TeamInfo Info;
    std::vector<TeamApplicant> Applicants;
};
