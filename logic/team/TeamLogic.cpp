/*
 * Connects the server's team notices, the player's wishes and the listeners. Requests are checked
 * here and sent, and apart from ClearApplicants and StopFollow they leave the state alone until an
 * answer reaches one of the handlers bound in SetUp. The handlers change Team, Nearby or Follower
 * and then call TellChanged, which arranges the team before the listeners look at it. SlowTick
 * renews the names over the heads and keeps a follower walking.
 */
#include "logic/team/TeamLogic.h"

#include "core/config/ClientConfig.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>

namespace
{
std::u16string GetDefaultTeamName()
{
    return FillText("Team_Name", {{u"{%PlayerName}", GetMainPlayer().GetName()}});
}

// Where texts about members are told is said once, for all of them.
void TellWhere(const char* placeKey, const char* key, std::u16string_view word, const std::u16string& name)
{
    TellPlayerText(placeKey, FillText(key, {{word, name}}));
}
}

void TeamLogic::SetUp()
{
    Receive(&TeamLogic::OnTeam);
    // The four notices about a member share one handler, and each line pairs a field of TeamMember
    // with the record that renews it.
    Receive(&TeamLogic::OnMemberChanged<&TeamMember::Level, TeamLevelChange>);
    Receive(&TeamLogic::OnMemberChanged<&TeamMember::Line, TeamLineChange>);
    Receive(&TeamLogic::OnMemberChanged<&TeamMember::Parts, TeamLookChange>);
    Receive(&TeamLogic::OnMemberChanged<&TeamMember::Map, TeamMapChange>);
    Receive(&TeamLogic::OnCreated);
    Receive(&TeamLogic::OnRenamed);
    Receive(&TeamLogic::OnLeft);
    Receive(&TeamLogic::OnLeaderChanged);
    Receive(&TeamLogic::OnKicked);
    Receive(&TeamLogic::OnModeChanged<&TeamInfo::CommonMode, TeamCommonModeChanged>);
    Receive(&TeamLogic::OnModeChanged<&TeamInfo::Pick, TeamPickModeChanged>);
    Receive(&TeamLogic::OnInvitation);
    Receive(&TeamLogic::OnInvitationAnswer);
    Receive(&TeamLogic::OnApplication);
    Receive(&TeamLogic::OnApplicationNotice);
    Receive(&TeamLogic::OnApplicationSent);
    Receive(&TeamLogic::OnApplicationAnswer);
    Receive(&TeamLogic::OnNearbyTeam);
    Receive(&TeamLogic::OnFollowRequest);
    Receive(&TeamLogic::OnFollowRefusal);
    Receive(&TeamLogic::OnFollowNotice);
    MapManager::Instance().AddListener(this);
    LoadTable();
    LuaSystem::Instance().Bind("TEAM.GetTeamerNameByDBID",
                               [](uint32_t role)
                               {
                                   // Scripts get a copy of the name, or nothing for a role outside
                                   // the team.
                                   const TeamMember* member = Instance().FindMember(role);
                                   return member ? std::optional(member->Name) : std::nullopt;
                               });
}

// The table counts on the order of its attributes.
void TeamLogic::LoadTable()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "TeamExpAdd.xml");
    for (const XMLRow& row : table.GetRows())
    {
        const auto attributes = row.GetAttributes();
        // Both values are taken by position, so a row with fewer than two attributes is left out.
        if (attributes.size() >= 2)
        {
            // The number of members is the key, and try_emplace keeps the first row if a number
            // comes twice.
            Bonuses.try_emplace(uint32_t(ToInt(attributes[0].second)), ToFloat(attributes[1].second) * 100);
        }
    }
}

void TeamLogic::Release()
{
    // Takes the key off the lists of blocked actions, which would otherwise hold it beyond the end
    // of the team logic.
    Follower.End();
}

const TeamMember* TeamLogic::FindMemberInView(uint32_t object) const
{
    const auto* player = GameObjectManager::Instance().Find<PlayerObject>(object);
    return player ? FindMember(player->GetRoleId()) : nullptr;
}

PlayerObject* TeamLogic::FindMemberObject(uint32_t role) const
{
    // Null has two reasons: the role is not in the team, or its player is not among the objects
    // here.
    return FindMember(role) ? GameObjectManager::Instance().FindPlayerByRole(role) : nullptr;
}

uint32_t TeamLogic::CountNearMembers() const
{
    // The player himself does not count, nor does a member who is marked as away while his object
    // is still found.
    return uint32_t(std::ranges::count_if(
        Team.Get().Members, [this](const TeamMember& member)
        { return !IsPlayer(member.Role) && member.IsOnline() && FindMemberObject(member.Role); }));
}

float TeamLogic::GetExpBonus(uint32_t members) const
{
    const float* bonus = FindMapValue(Bonuses, members);
    return bonus ? *bonus : 1;
}

void TeamLogic::CreateTeam()
{
    if (!HasTeam())
    {
        SendRecord(CreateTeamRequest{GetMainPlayer().GetRoleId(), GetDefaultTeamName()});
    }
}

void TeamLogic::RenameTeam(const std::u16string& name)
{
    if (IsLeader())
    {
        SendRecord(RenameTeamRequest{Team.Get().Leader, name});
    }
}

void TeamLogic::LeaveTeam()
{
    if (HasTeam())
    {
        SendRecord(LeaveTeamRequest{GetMainPlayer().GetRoleId()});
    }
}

void TeamLogic::TransferLeader(uint32_t member)
{
    // Only the choice of himself gets a message. A role outside the team is passed over in
    // silence.
    if (IsLeader() && IsPlayer(member))
    {
        TellPlayer("Team_SelfLeader");
    }
    else if (IsLeader() && FindMember(member))
    {
        SendRecord(TransferLeaderRequest{Team.Get().Leader, member});
    }
}

void TeamLogic::KickMember(uint32_t member)
{
    // The leader cannot kick himself out: for that there is LeaveTeam.
    if (IsLeader() && !IsPlayer(member) && FindMember(member))
    {
        SendRecord(KickMemberRequest{Team.Get().Leader, member});
    }
}

void TeamLogic::SetCommonMode(uint8_t mode)
{
    if (IsLeader())
    {
        SendRecord(CommonModeRequest{Team.Get().Leader, mode});
    }
}

void TeamLogic::SetPickMode(TeamPick mode)
{
    if (IsLeader())
    {
        SendRecord(PickModeRequest{Team.Get().Leader, mode});
    }
}

void TeamLogic::InvitePlayer(const std::u16string& name)
{
    const Player& player = GetMainPlayer();
    if (name.empty() || name == player.GetName())
    {
        return;
    }
    // Without a team the list of members is empty, so this check and the next let the invitation
    // pass. It then carries the name that a new team would get.
    if (Team.Get().Members.size() >= TeamInfo::MostMembers)
    {
        return TellPlayer("Team_Full");
    }
    if (std::ranges::find(Team.Get().Members, name, &TeamMember::Name) != Team.Get().Members.end())
    {
        return TellPlayer("Team_TeamerInSame");
    }
    SendRecord(TeamInvitation{.Inviter = player.GetRoleId(),
                              .InviterName = player.GetName(),
                              .InvitedName = name,
                              .TeamName = HasTeam() ? Team.Get().Name : GetDefaultTeamName()});
}

void TeamLogic::AnswerInvite(const TeamInvitation& invitation, bool accepts)
{
    // The answer is the invitation itself with Given filled in, so the server gets back the
    // inviter and the names just as they came.
    TeamInvitation answer = invitation;
    answer.Given = accepts ? TeamInvitation::Answer::Accepted : TeamInvitation::Answer::Refused;
    SendRecord(std::move(answer));
}

void TeamLogic::ApplyToJoin(const std::u16string& name)
{
    const Player& player = GetMainPlayer();
    if (HasTeam() || name.empty() || name == player.GetName())
    {
        return;
    }
    TeamApplicant self;
    self.Role = player.GetRoleId();
    self.Object = player.GetId();
    self.Look = player.GetLook();
    self.Level = uint8_t(player.GetLevel());
    self.Name = player.GetName();
    SendRecord(TeamApplication{self, name});
}

// He leaves the list with the server's answer.
void TeamLogic::AcceptApplicant(uint32_t role)
{
    if (IsLeader() && Team.HasApplicant(role))
    {
        SendRecord(ApplicantAnswerRequest{Team.Get().Id, Team.Get().Leader, role});
    }
}

void TeamLogic::ClearApplicants()
{
    if (IsLeader())
    {
        SendRecord(ForgetApplicantsRequest{Team.Get().Id, Team.Get().Leader});
        // Does not wait for an answer, unlike AcceptApplicant: the list is empty as soon as the
        // request is on its way.
        Team.ClearApplicants();
        TellChanged();
    }
}

void TeamLogic::RequestFollow()
{
    if (!IsLeader())
    {
        return;
    }
    // One key on this list is enough to keep the leader from calling the others.
    if (!BehaviorMutexRegistry::Instance().GetList(GuardedAction::FollowTeam).IsEmpty())
    {
        return TellPlayer("Team_Follow_Cannot");
    }
    SendRecord(FollowRequest{Team.Get().Leader});
    TellPlayer("Team_Follow_Wait");
}

void TeamLogic::AnswerFollow(uint32_t leader, bool accepts)
{
    if (accepts && !BehaviorMutexRegistry::Instance().GetList(GuardedAction::FollowTeam).IsEmpty())
    {
        TellPlayer("Team_Follow_Cannot");
        accepts = false; // or he would wait
    }
    // The question may have been open for a while. Only the one who leads now gets an answer, and
    // if it was somebody else, the player hears of it only when he wanted to follow.
    if (HasTeam() && leader == Team.Get().Leader)
    {
        SendRecord(FollowAnswer{leader, GetMainPlayer().GetRoleId(), accepts});
    }
    else if (accepts)
    {
        TellPlayer("Team_Follow_chanceLeader");
    }
}

// At once: nobody waits for a server before he may walk where he likes.
void TeamLogic::StopFollow()
{
    SendRecord(StopFollowingRequest());
    Follower.End();
    TellChanged();
}

void TeamLogic::TellChanged()
{
    // Comes before the listeners, so that they see the final order and no member among the
    // applicants. WalkOn counts on this order as well.
    Team.Arrange();
    Listeners.Notify([](ITeamUI& listener) { listener.OnTeamChanged(); });
}

void TeamLogic::TellResult(TeamResult result)
{
    constexpr TeamResult ends[] = {24, 43, 63, 73, 83, 93}; // the team
    constexpr TeamResult told[] = {1,  2,  3,  10, 12, 13, 20, 24, 30, 31, 32, 33, 34, 35, 41, 42, 43, 44, 45, 50,
                                   60, 62, 63, 64, 65, 70, 72, 73, 74, 75, 80, 81, 82, 83, 84, 90, 91, 92, 93, 94};
    // The two lists are independent of each other. 24 is in both, so the team is cleared and then
    // Team_Tip_24 is shown. 1 is only told, and 11 does neither.
    if (std::ranges::find(ends, result) != std::end(ends))
    {
        ClearTeam();
    }
    if (std::ranges::find(told, result) != std::end(told))
    {
        TellPlayer(Format("Team_Tip_%d", result));
    }
}

void TeamLogic::SetUpNewTeam(uint32_t team, uint32_t leader, const std::u16string& name)
{
    // A team that is there already stays untouched, or a repeated notice would throw out all
    // members but the player.
    if (!HasTeam())
    {
        Team.Found(team, leader, name);
        TellChanged();
    }
}

void TeamLogic::AddMember(const TeamMember& member)
{
    // A team exists by having members, so an Add without this check would make one that has no
    // proper id or name.
    if (HasTeam())
    {
        Team.Add(member);
    }
    TellChanged();
}

void TeamLogic::RemoveMember(uint32_t role)
{
    Team.Remove(role);
    TellChanged();
}

// Nobody walks on behind the leader of a team that he has left.
void TeamLogic::ClearTeam()
{
    // The applicants go along with the team. This must come before TellChanged, or the listeners
    // would still see the old members.
    Team = {};
    Follower.End();
    TellChanged();
}

void TeamLogic::SetLeader(uint32_t role)
{
    Team.Set<&TeamInfo::Leader>(role);
    if (Follower.IsOn())
    {
        // The roles may have changed sides, so the blocks are set anew for the leader just stored.
        Follower.Begin(IsLeader());
    }
    TellChanged();
}

void TeamLogic::OnTeam(const TeamNotice& notice)
{
    Team.Renew(notice.Team);
    // A list without the player means that he is no longer in the team. Otherwise SetLeader is
    // called even for the same leader, because it also renews the blocks and tells the listeners.
    FindMember(GetMainPlayer().GetRoleId()) ? SetLeader(Team.Get().Leader) : ClearTeam();
}

template <auto Field, typename Change>
void TeamLogic::OnMemberChanged(const Change& change)
{
    // False for a role outside the team, and then the listeners are left in peace.
    if (Team.SetOf<Field>(change.Role, change.New))
    {
        TellChanged();
    }
}

void TeamLogic::OnCreated(const TeamCreated& created)
{
    // News of a team founded by somebody else ends here, before it could be taken for the player's
    // own.
    if (created.Given == TeamCreated::Done && !IsPlayer(created.Leader))
    {
        return;
    }
    if (created.Given == TeamCreated::Done)
    {
        SetUpNewTeam(created.Team, created.Leader, created.Name);
    }
    TellResult(created.Given);
}

void TeamLogic::OnRenamed(const TeamRenamed& renamed)
{
    if (renamed.Given == TeamRenamed::Done && HasTeam())
    {
        Team.Set<&TeamInfo::Name>(renamed.Name);
        TellChanged();
    }
    TellResult(renamed.Given);
}

void TeamLogic::OnLeft(const TeamMemberLeft& left)
{
    using Notice = TeamMemberLeft;
    const bool isLeader = left.Given == Notice::LeaderLeft || left.Given == Notice::LeaderGone;
    // Whatever is neither a plain leave nor the leave of a leader is a result to be told, and the
    // members stay as they are.
    if (left.Given != Notice::Done && !isLeader)
    {
        return TellResult(left.Given);
    }
    // Done before the team is compared, since the one who left may belong to another team nearby.
    ForgetNearbyTeam(left.Role);
    if (!HasTeam() || left.Team != Team.Get().Id)
    {
        return;
    }
    if (IsPlayer(left.Role))
    {
        ClearTeam();
        return TellPlayer("Team_Tip_ULeaved");
    }
    const TeamMember* member = FindMember(left.Role);
    // A copy, because RemoveMember destroys the entry that member points to. After that the
    // pointer only serves to tell whether he was there.
    const std::u16string name = member ? member->Name : u"";
    RemoveMember(left.Role);
    // LeaderGone brings the new leader even if the old one is no longer in the list, while
    // LeaderLeft needs him to have been a member until now.
    if (isLeader && (member || left.Given == Notice::LeaderGone))
    {
        SetLeader(left.NewLeader);
        TellPlayer("Team_Tip_LeaderLeaved");
    }
    else if (member && !isLeader)
    {
        TellPlayer("Team_Tip_Leaved", {{u"{%PlayerName}", name}});
    }
}

void TeamLogic::OnLeaderChanged(const TeamLeaderChanged& changed)
{
    if (changed.Given != TeamLeaderChanged::Done)
    {
        return TellResult(changed.Given);
    }
    // Comes before the text is chosen, so that the player reads the one about himself when the
    // lead has passed to him.
    SetLeader(changed.Leader);
    if (const TeamMember* leader = FindMember(changed.Leader))
    {
        TellWhere("Team_NewLeader", IsLeader() ? "Team_SelfNewLeader" : "Team_NewLeader", u"{%PlayerName}",
                  leader->Name);
    }
}

void TeamLogic::OnKicked(const TeamMemberKicked& kicked)
{
    if (kicked.Given != TeamMemberKicked::Done)
    {
        return TellResult(kicked.Given);
    }
    ForgetNearbyTeam(kicked.Role);
    // A kick from another team gives null here, and then only the entry among the nearby teams has
    // gone.
    const TeamMember* member = kicked.Team == Team.Get().Id ? FindMember(kicked.Role) : nullptr;
    if (!member)
    {
        return;
    }
    // Copied, since either branch below destroys the member, and the text still needs his name.
    const std::u16string name = member->Name;
    const bool isPlayer = IsPlayer(kicked.Role);
    isPlayer ? ClearTeam() : RemoveMember(kicked.Role);
    TellWhere("Team_KickTeamer", isPlayer ? "Team_SelfKicked" : "Team_KickTeamer", u"{%TeamerName}", name);
}

template <auto Field, typename Change>
void TeamLogic::OnModeChanged(const Change& change)
{
    // A change without a team is not stored, but its result is still passed on below.
    if (change.Given == Change::Done && HasTeam())
    {
        Team.Set<Field>(change.New);
        TellChanged();
    }
    TellResult(change.Given);
}

void TeamLogic::OnInvitation(const TeamInvitation& invitation)
{
    Listeners.Notify([&](ITeamUI& listener) { listener.OnTeamInvitation(invitation); });
}

void TeamLogic::OnInvitationAnswer(const TeamInvitationAnswer& answer)
{
    using Notice = TeamInvitationAnswer;
    const auto tell = [&](const char* key) { TellWhere("Team_NewTeamer", key, u"{%PlayerName}", answer.Invited.Name); };
    switch (answer.Given)
    {
    // If the player has no team and team 7 is formed, he founds 7 here, and the next case then
    // finds the same id and adds the invited one. If he is in team 3 already, nothing is founded,
    // 7 does not match, and only the text appears.
    case Notice::TeamFormed: SetUpNewTeam(answer.Team, answer.Leader, GetDefaultTeamName()); [[fallthrough]];
    case Notice::Joined:
        if (answer.Team == Team.Get().Id)
        {
            AddMember(answer.Invited);
        }
        return tell(IsPlayer(answer.Invited.Role) ? "Team_SelfJoin" : "Team_NewTeamer");
    case Notice::Refused: return tell("Team_DisagreeU");
    case Notice::HasTeam: return tell("Team_TargetTeamExist");
    case Notice::NotThere: return tell("Team_TargetNoExist");
    default: return TellResult(answer.Given);
    }
}

bool TeamLogic::AddApplicant(const TeamApplicant& applicant)
{
    const bool isNew = Team.AddApplicant(applicant);
    if (isNew)
    {
        TellChanged();
    }
    return isNew;
}

void TeamLogic::OnApplication(const TeamApplication& application)
{
    // AddApplicant is false for somebody who is waiting already, so asking twice does not bring
    // the message twice.
    if (IsLeader() && AddApplicant(application.Applicant))
    {
        TellPlayer("Team_Tip_HaveApply");
    }
}

void TeamLogic::OnApplicationNotice(const TeamApplicationNotice& notice)
{
    // Needs only the right team, not the lead, and adds the applicant without a message.
    if (HasTeam() && notice.Team == Team.Get().Id)
    {
        AddApplicant(notice.Applicant);
    }
}

void TeamLogic::OnApplicationSent(const TeamApplicationSent& sent)
{
    TellResult(sent.Given);
}

void TeamLogic::OnApplicationAnswer(const TeamApplicationAnswer& answer)
{
    const TeamMember& applicant = answer.Applicant;
    // Whatever the answer is, the application is settled and leaves the list.
    Team.RemoveApplicant(applicant.Role);
    TellChanged();
    // Failures are only told, and so is the answer to the player's own application: his team is
    // not built from this record.
    if (answer.Given != TeamApplicationAnswer::Joined || IsPlayer(applicant.Role))
    {
        return TellResult(answer.Given);
    }
    // Somebody who is a member already is not announced a second time.
    if (HasTeam() && answer.Team == Team.Get().Id && !FindMember(applicant.Role))
    {
        AddMember(applicant);
        TellPlayer("Team_TeamerJoin", {{u"{%TeamerName}", applicant.Name}});
    }
}

void TeamLogic::OnNearbyTeam(const NearbyTeam& team)
{
    // False when the list is full and the role is new to it. Nothing has changed then, and nobody
    // is told.
    if (Nearby.Add(team))
    {
        TellChanged();
    }
}

void TeamLogic::ForgetNearbyTeam(uint32_t role)
{
    if (Nearby.Remove(role))
    {
        TellChanged();
    }
}

void TeamLogic::OnFollowRequest(const FollowRequest& request)
{
    // A call from a former leader is dropped, and the leader does not have to answer his own.
    if (HasTeam() && request.Leader == Team.Get().Leader && !IsLeader())
    {
        Listeners.Notify([](ITeamUI& listener) { listener.OnFollowWanted(); });
    }
}

void TeamLogic::OnFollowRefusal(const FollowRefusal& refusal)
{
    // The text needs the name, so a refusal from somebody outside the team, or one meant for
    // another leader, stays silent.
    const TeamMember* member = refusal.Leader == Team.Get().Leader ? FindMember(refusal.Role) : nullptr;
    if (member)
    {
        TellPlayer("Team_Follow_Refuse", {{u"{%Name%}", member->Name}});
    }
}

void TeamLogic::OnFollowNotice(const FollowNotice& notice)
{
    using enum FollowNotice::State;
    const auto end = [this](const char* key)
    {
        // Ends before the message and the listeners, so that IsOn is already false when they ask.
        Follower.End();
        TellPlayer(key);
        TellChanged();
    };
    switch (notice.Now)
    {
    case Begins:
        // A second notice during the walk would make the player forget his goal and read the
        // message again.
        if (HasTeam() && !Follower.IsOn())
        {
            Follower.Begin(IsLeader());
            TellPlayer("Team_Followed");
            TellChanged();
        }
        return;
    case Fails: return end("Team_Follow_Unknown_Err");
    case TooFar: return end("Team_Follow_Too_Far");
    case Ends: return end("Team_Follow_Leave");
    }
}

// The server tells anew of the players there.
void TeamLogic::OnMapLoaded(const glm::vec3&)
{
    Nearby.Clear();
    if (Follower.IsOn())
    {
        // Keeps him following across maps, but drops the goal, whose coordinates belong to the map
        // before.
        Follower.Begin(IsLeader());
    }
    TellChanged();
}

void TeamLogic::OnLineChanged(uint8_t)
{
    // Unlike StopFollow, this sends no request to the server.
    Follower.End();
    TellChanged();
}

void TeamLogic::OnObjectAdded(uint32_t object)
{
    // Only other players can be members, so the arrival of anything else is of no interest to the
    // team's listeners.
    if (GameObjectManager::Instance().FindProxyPlayer(object))
    {
        TellChanged();
    }
}

void TeamLogic::OnObjectRemoved(uint32_t object)
{
    // Counts on the object still being found during this call, for the role that Nearby needs is
    // read from it.
    if (const auto* player = GameObjectManager::Instance().FindProxyPlayer(object))
    {
        // Goes to Nearby directly, because ForgetNearbyTeam would tell the listeners once more.
        Nearby.Remove(player->GetRoleId());
        TellChanged();
    }
}

void TeamLogic::SlowTick()
{
    Nearby.ShowNames();
    WalkOn();
}

// A player who has fallen goes his own way from then on.
void TeamLogic::WalkOn()
{
    if (Follower.IsOn() && !GetMainPlayer().CanAct())
    {
        // Through StopFollow and not just Follower.End, so that the server learns of it too.
        return StopFollow();
    }
    constexpr float stretch = 2; // from one to the next
    // Null also when the leader is out of view. The player then gets no new way, but the follow
    // itself goes on.
    const GameObject* leader = Follower.IsOn() ? FindMemberObject(Team.Get().Leader) : nullptr;
    if (leader)
    {
        const auto self = std::ranges::find(Team.Get().Members, GetMainPlayer().GetRoleId(), &TeamMember::Role);
        // The place in the arranged list gives the distance: the leader has index 0 when online,
        // the next member keeps 2 away, and the one with index 4 keeps 8. When the player leads,
        // Walk returns at once.
        Follower.Walk(*leader, float(self - Team.Get().Members.begin()) * stretch);
    }
}
