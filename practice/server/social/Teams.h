#pragma once

#include "practice/server/Area.h"
#include "records/TeamRecords.h"

#include <map>
#include <string>
#include <vector>

class PracticePerson;

// The player's team, and that of Mei, who leads the Cranes. Everybody else who is there comes along.
class PracticeTeams final : public PracticeArea
{
public:
    explicit PracticeTeams(PracticeField& field);

    void OnPlayerCame() override;
    void OnPlayerWalked() override;
    bool IsKnown(const RequestId& id) override;

    // She wants the player in her team, into his, or to walk behind her. False when that makes no sense.
    bool Invite(const std::u16string& name);
    bool Apply(const std::u16string& name);
    bool AskToFollow(const std::u16string& name);

private:
    struct Team
    {
        uint32_t Id = 0;
        std::u16string Name;
        std::vector<uint32_t> Members; // roles, the leader first; none without a team
        uint8_t CommonMode = 0;
        TeamPick Pick{};
    };

    void Create(const CreateTeamRequest& request);
    void Rename(const RenameTeamRequest& request);
    void OnLeft(const LeaveTeamRequest&);
    void Kick(const KickMemberRequest& request);
    void OnApplied(const TeamApplication& application);
    void OnApplicationAnswered(const ApplicantAnswerRequest& request);
    void OnInvitation(const TeamInvitation& invitation);
    void SetLeader(const TransferLeaderRequest& request);
    void SetCommonMode(const CommonModeRequest& request);
    void SetPickMode(const PickModeRequest& request);
    void LetFollow(const FollowRequest&);
    void OnFollowAnswered(const FollowAnswer& answer);
    void StopFollowing(const StopFollowingRequest&) { Follow(false); }

    Team& GetTeam(); // the player's
    bool IsLeader();
    bool IsMember(uint32_t role);

    void OnInvited(const std::u16string& name);
    void OnInvitationAnswered(bool accepts, uint32_t inviter);
    void Found(const std::u16string& name, uint32_t leader);
    void Join(uint32_t role);
    void Leave(uint32_t role, bool isKicked);
    void Follow(bool isOn);

    void TellTeam();
    void TellName(const PracticePerson& person, const std::u16string& team, uint32_t leader);
    TeamMember Describe(uint32_t role);

    std::map<uint32_t, Team> Teams; // by the player's role
    uint32_t LastTeam = 700;
    bool IsFollowed = false; // the player, by his team
};
