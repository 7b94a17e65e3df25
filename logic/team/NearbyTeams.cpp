/*
 * Tells which team a player belongs to and writes the team names onto the players in view. The
 * player's own team is asked first, then the notices about others, kept by role. The names handed
 * out are views into those two, so they must not be kept beyond the next change.
 */
#include "logic/team/NearbyTeams.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/world/object/GameObjectManager.h"

std::optional<TeamMembership> NearbyTeams::FindTeamOf(uint32_t role) const
{
    if (Own.Find(role))
    {
        return TeamMembership{Own.Get().Name, role == Own.Get().Leader};
    }
    const NearbyTeam* team = FindMapValue(Others, role);
    return team ? std::optional(TeamMembership{team->Name, team->Leader == role}) : std::nullopt;
}

bool NearbyTeams::Add(const NearbyTeam& team)
{
    constexpr size_t most = 2000; // a server could fill the list without end
    // With 2000 entries a new role is turned away, but a known one still gets its news.
    const bool hasRoom = Others.size() < most || Others.contains(team.Role);
    if (hasRoom)
    {
        Others.insert_or_assign(team.Role, team);
    }
    return hasRoom;
}

void NearbyTeams::ShowNames()
{
    if (!NamesPause.IsTimeUp())
    {
        return;
    }
    NamesPause.Start(PlayerObject::GroupNamesPause);
    GetMainPlayer().TeamName = Own.Get().Name;
    GameObjectManager::Instance().ForEach(GameObjectType::ProxyPlayer,
                                          [this](GameObject& object)
                                          {
                                              auto& player = static_cast<ProxyPlayer&>(object);
                                              const std::optional<TeamMembership> team = FindTeamOf(player.GetRoleId());
                                              // Writes an empty name too, or a player who has left
                                              // his team would keep the old one.
                                              player.TeamName = team ? team->Team : u"";
                                          });
}
