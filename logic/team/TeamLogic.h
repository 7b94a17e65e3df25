#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/team/ITeamUI.h"
#include "logic/team/NearbyTeams.h"
#include "logic/team/TeamFollower.h"
#include "logic/world/map/IMapEvent.h"
#include "records/TeamRecords.h"

#include <map>

class PlayerObject;

// The player's wishes about his team, and the server's notices of it. A wish changes the team when its notice comes,
// and one that makes no sense is not sent. OwnTeam knows the members and applicants, and NearbyTeams the teams of
// others. Members, applicants and leaders are roles.
class TeamLogic final : public GameManager, public RecordReceiver, public IMapEvent, public Singleton<TeamLogic>
{
public:
    void SetUp() override;
    void SlowTick() override;
    void Release() override;

    void AddListener(ITeamUI* listener) { Listeners.Add(listener); }
    void RemoveListener(ITeamUI* listener) { Listeners.Remove(listener); }

    // The leader stands first, and members who are away last.
    const TeamInfo& GetTeamInfo() const { return Team.Get(); }
    bool HasTeam() const { return Team.Exists(); }
    bool IsLeader() const { return Team.IsLedByPlayer(); }

    // Null for somebody else, and for a member out of view.
    const TeamMember* FindMember(uint32_t role) const { return Team.Find(role); }
    const TeamMember* FindMemberInView(uint32_t object) const;
    PlayerObject* FindMemberObject(uint32_t role) const;
    // Others whom the player can see.
    uint32_t CountNearMembers() const;
    // How much more experience so many near each other get, in percent.
    float GetExpBonus(uint32_t members) const;

    void CreateTeam();
    void RenameTeam(const std::u16string& name);
    void LeaveTeam();
    void TransferLeader(uint32_t member);
    void KickMember(uint32_t member);
    void SetCommonMode(uint8_t mode);
    void SetPickMode(TeamPick mode);

    // The first one leads the other into his team. The player reads why not.
    void InvitePlayer(const std::u16string& name);
    void AnswerInvite(const TeamInvitation& invitation, bool accepts);
    void ApplyToJoin(const std::u16string& name);
    const std::vector<TeamApplicant>& GetApplicants() const { return Team.GetApplicants(); }
    void AcceptApplicant(uint32_t role);
    void ClearApplicants();

    // The team that somebody in view belongs to, be it the player's own.
    std::optional<TeamMembership> FindTeamOf(uint32_t role) const { return Nearby.FindTeamOf(role); }

    // The leader asks all to walk behind him.
    void RequestFollow();
    void AnswerFollow(uint32_t leader, bool accepts);
    void StopFollow();
    bool IsFollowing() const { return Follower.IsOn(); }

private:
    void OnTeam(const TeamNotice& notice);
    template <auto Field, typename Change>
    void OnMemberChanged(const Change& change);
    void OnCreated(const TeamCreated& created);
    void OnRenamed(const TeamRenamed& renamed);
    void OnLeft(const TeamMemberLeft& left);
    void OnLeaderChanged(const TeamLeaderChanged& changed);
    void OnKicked(const TeamMemberKicked& kicked);
    template <auto Field, typename Change>
    void OnModeChanged(const Change& change);
    void OnInvitation(const TeamInvitation& invitation);
    void OnInvitationAnswer(const TeamInvitationAnswer& answer);
    void OnApplication(const TeamApplication& application);
    void OnApplicationNotice(const TeamApplicationNotice& notice);
    void OnApplicationSent(const TeamApplicationSent& sent);
    void OnApplicationAnswer(const TeamApplicationAnswer& answer);
    void OnNearbyTeam(const NearbyTeam& team);
    void OnFollowRequest(const FollowRequest& request);
    void OnFollowRefusal(const FollowRefusal& refusal);
    void OnFollowNotice(const FollowNotice& notice);

    void OnMapLoaded(const glm::vec3& place) override;
    void OnLineChanged(uint8_t line) override;
    void OnObjectAdded(uint32_t object) override;
    void OnObjectRemoved(uint32_t object) override;

    void WalkOn();

    void LoadTable();
    void SetUpNewTeam(uint32_t team, uint32_t leader, const std::u16string& name);
    void AddMember(const TeamMember& member);
    void RemoveMember(uint32_t role);
    void ClearTeam();
    bool AddApplicant(const TeamApplicant& applicant); // false when he is there already
    void SetLeader(uint32_t role);
    void ForgetNearbyTeam(uint32_t role);
    void TellResult(TeamResult result);
    void TellChanged();

    OwnTeam Team;
    NearbyTeams Nearby{Team};
    std::map<uint32_t, float> Bonuses; // by the number of members
    TeamFollower Follower;
    Register<ITeamUI> Listeners;
};
