#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"
#include "logic/team/OwnTeam.h"

#include <map>

struct TeamMembership
{
    std::u16string_view Team;
    bool IsLeader;
};

// The teams that players around the player belong to, be it his own. Their names stand over the heads of all members.
class NearbyTeams
{
public:
    explicit NearbyTeams(const OwnTeam& own) : Own(own) {}

    std::optional<TeamMembership> FindTeamOf(uint32_t role) const;

    // Another team. These two are false when nothing changes.
    bool Add(const NearbyTeam& team);
    bool Remove(uint32_t role) { return Others.erase(role) != 0; }
    void Clear() { Others.clear(); }

    // In each slow tick.
    void ShowNames();

private:
    const OwnTeam& Own;
    std::map<uint32_t, NearbyTeam> Others; // by the role of the member
    CMSTimer NamesPause;
};
