/*
 * Shows the team as a row of cards with buttons and turns clicks into requests to TeamLogic. News
 * from TeamLogic only asks for a later refresh, and Refresh then writes the cards, texts and
 * buttons anew from the state that it finds there. Chosen, a role and not a card index, ties the
 * parts together: a click on a card sets it, Refresh corrects it, and the buttons act on it.
 * Invitations and calls to follow take another way, through Wishes, and their answers go back to
 * TeamLogic.
 */
#include "UILogic/team/TeamMainUI.h"

#include "core/message/GameSession.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/social/RelationManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/window/ListRow.h"
#include "UILogic/window/RenameBoxUI.h"
#include "UILogic/window/RoleTexts.h"

namespace
{
constexpr int32_t WindowId = 510000, CloseButton = 510001, CreateButton = 510020, KickButton = 510021,
                  LeaderButton = 510022, LeaveButton = 510023, FriendButton = 510024, NameText = 510026,
                  RenameButton = 510027, FirstRow = 510029, FollowButton = 510036, AloneButton = 510037,
                  Advice = 510038;
constexpr int32_t BonusText = 510080, CommonButton = 510081, PickButton = 510082, NearText = 510083, NearLabel = 510084,
                  BonusLabel = 510085, PickMenuId = 510100, PickText = 510104, CommonMenuId = 510120,
                  CommonText = 510122;
constexpr int32_t FirstCalling = 512000, FirstName = 512010, FirstPlace = 512020, FirstLight = 512030;

// The key serves twice: as the caption of the mode, and with "Tip" behind it as the key of its
// hint. Modes without a case of their own count as free pick.
const char* GetPickKey(TeamPick mode)
{
    switch (mode)
    {
    case TeamPick::Turn: return "Team_UI_TurnPick";
    case TeamPick::Random: return "Team_UI_RandomPick";
    default: return "Team_UI_FreePick";
    }
}

// On the player's own line he is on some map.
std::u16string DescribePlace(const TeamMember& member)
{
    // Both a member without a map and a map without a configuration give null here, which ends as
    // an empty text.
    const MapConfig* map = member.Map ? MapManager::Instance().FindMapConfig(*member.Map) : nullptr;
    return member.Line != CurrentSession.Line ? RoleTexts::GetLine(member.Line) : map ? map->Caption : u"";
}
}

void TeamMainUI::SetUp()
{
    constexpr std::string_view menus = "TeamManagerPopUI.xml";
    Open("PlayerTeamUI.xml", WindowId);
    PickMenu.SetUp(menus, PickMenuId, [](int32_t mode) { TeamLogic::Instance().SetPickMode(TeamPick(mode)); });
    CommonMenu.SetUp(menus, CommonMenuId, [](int32_t mode) { TeamLogic::Instance().SetCommonMode(uint8_t(mode)); });
    // The cards and the two mode texts come from the layout of the menus, so this has to run
    // before the loop below looks for them.
    for (const int32_t widget : {PickText, CommonText, FirstRow, FirstLight, FirstName, FirstCalling, FirstPlace})
    {
        OpenBeside(menus, widget);
    }
    for (int32_t i = 0; i < int32_t(Cards.size()); ++i)
    {
        Card& card = Cards[size_t(i)];
        card = {Find(FirstRow + i), Find(FirstLight + i), Find(FirstName + i), Find(FirstCalling + i),
                Find(FirstPlace + i)};
        // The figure is drawn in the row's first child, so each row in the layout needs one.
        card.Figure = std::make_unique<ModelPreview>(card.Row->GetChild(0));
    }
    Find(PickText)->SetCanHover(true);
    // PickText is not in this list because its hint changes with the pick mode; GetHint puts it
    // together.
    SetHints({{RenameButton, "Team_UI_RenameTip"},
              {NearLabel, "Team_UI_NearTeamerNum"},
              {BonusLabel, "Team_UI_ExpAdd"},
              {CommonText, "Team_UI_CommonModeTip"}});
    SetCloseButtons({CloseButton});
    Nearby.SetUp(*this);
    Applicants.SetUp(*this);
    TeamLogic::Instance().AddListener(this);
    LuaSystem::Instance().Bind("UIShow.ShowTeamUI", [] { Instance().Toggle(); });
}

void TeamMainUI::OnHidden()
{
    PickMenu.Hide();
    CommonMenu.Hide();
    // Emptying a card sets its role to 0. The next Refresh therefore finds a different role for
    // each member and builds his figure again, even if his parts are the same.
    for (Card& card : Cards)
    {
        ShowCard(card, nullptr);
    }
}

void TeamMainUI::Refresh()
{
    const TeamLogic& logic = TeamLogic::Instance();
    const TeamInfo& team = logic.GetTeamInfo();
    // This covers the first opening, when Chosen is still 0, and a chosen member who has left. It
    // must come before the cards and buttons, since both read Chosen.
    if (!logic.FindMember(Chosen))
    {
        Chosen = team.Leader;
    }
    for (size_t i = 0; i < Cards.size(); ++i)
    {
        ShowCard(Cards[i], i < team.Members.size() ? &team.Members[i] : nullptr);
    }
    Find(NameText)->SetText(team.Name);
    Find(PickText)->SetText(logic.HasTeam() ? GetMessageText(GetPickKey(team.Pick)) : u"");
    Find(CommonText)->SetText(logic.HasTeam() ? GetMessageText("Team_UI_CommonMode") : u"");
    const uint32_t near = logic.CountNearMembers();
    Find(NearText)->SetText(Format(u"%u", near));
    // The bonus is asked for one more than the number shown: with 2 members near, GetExpBonus gets
    // 3. %g leaves out needless zeros, so 7.5 becomes "7.5%" and 10 becomes "10%".
    Find(BonusText)->SetText(Format(u"%g%%", logic.HasTeam() ? double(logic.GetExpBonus(near + 1)) : 0.0));
    ShowButtons();
}

// A member in view, or the player himself, is shown as he is now; others as the server has told last.
void TeamMainUI::ShowCard(Card& card, const TeamMember* member) const
{
    const uint32_t role = member ? member->Role : 0;
    const PlayerObject* seen = member ? TeamLogic::Instance().FindMemberObject(role) : nullptr;
    // Without a member, card.Worn only gives the reference something to refer to; the figure is
    // then cleared and the parts are not used.
    const AvatarParts& parts = seen ? seen->GetParts() : member ? member->Parts : card.Worn;
    card.Row->SetVisible(member);
    card.Light->SetVisible(member && role == Chosen);
    card.Name->SetText(member ? member->Name : u"");
    card.Calling->SetText(
        member ? RoleTexts::GetLevelAndCalling(seen ? seen->GetLevel() : member->Level, member->Look.Job) : u"");
    card.Place->SetText(member ? DescribePlace(*member) : u"");
    if (!member)
    {
        card.Figure->Clear();
    }
    else if (card.Role != role || card.Worn != parts)
    {
        card.Figure->ShowRole(member->Look, parts, UIModelConfig::Window::Team);
        card.Worn = parts;
    }
    // The role may be stored only after the comparison above, which needs the old one to tell
    // whether the figure has to be built again.
    card.Role = role;
}

void TeamMainUI::ShowButtons()
{
    const TeamLogic& logic = TeamLogic::Instance();
    const bool hasTeam = logic.HasTeam(), isLeader = logic.IsLeader(), follows = logic.IsFollowing();
    Find(CreateButton)->SetVisible(!hasTeam);
    FindOptional(Advice)->SetVisible(!hasTeam);
    for (const int32_t button : {KickButton, LeaderButton, LeaveButton, FriendButton, NameText, RenameButton})
    {
        Find(button)->SetVisible(hasTeam);
    }
    // RenameButton is in both lists: a team makes it visible, but only the leader can press it.
    for (const int32_t button : {RenameButton, FollowButton, PickButton, CommonButton})
    {
        Find(button)->SetEnable(isLeader);
    }
    // The player can neither kick nor befriend himself, nor hand the lead to himself. A leader who
    // has chosen his own card thus finds all three buttons disabled, while a plain member who has
    // chosen another can use only the friend button.
    const bool isOther = hasTeam && !IsPlayer(Chosen);
    Find(KickButton)->SetEnable(isLeader && isOther);
    Find(LeaderButton)->SetEnable(isLeader && isOther);
    Find(FriendButton)->SetEnable(isOther);
    Find(FollowButton)->SetVisible(!follows);
    Find(AloneButton)->SetVisible(follows);
}

std::u16string TeamMainUI::GetHint(const UI::IGUIElement& element) const
{
    // The hint belongs to the whole row, not to the name in it, so the element is compared with
    // the rows.
    const auto card = std::ranges::find(Cards, &element, [](const Card& shown) { return shown.Row.Get(); });
    if (card != Cards.end())
    {
        return GetCutTexts(*card->Name);
    }
    const bool isPickText = element.GetID() == PickText && TeamLogic::Instance().HasTeam();
    // For the turn mode the key becomes "Team_UI_TurnPickTip".
    return isPickText ? GetMessageText(std::string(GetPickKey(TeamLogic::Instance().GetTeamInfo().Pick)) + "Tip")
                      : LayoutWindow::GetHint(element);
}

// That team, and not the next one that he may lead by then.
void TeamMainUI::Rename()
{
    const TeamInfo& team = TeamLogic::Instance().GetTeamInfo();
    // The id is copied when the box opens, while the answer reads the team of its own time. If the
    // box was opened for team 5 and he is in team 9 by then, the name is dropped.
    RenameBoxUI::Instance().Ask(GetMessageText("Team_UI_Rename"), team.Name,
                                [id = team.Id](const std::u16string& name)
                                {
                                    if (TeamLogic::Instance().GetTeamInfo().Id == id)
                                    {
                                        TeamLogic::Instance().RenameTeam(name);
                                    }
                                    return true;
                                });
}

bool TeamMainUI::OnClick(int32_t id)
{
    TeamLogic& logic = TeamLogic::Instance();
    // Null if the chosen member has left since the last Refresh; the friend request then gets an
    // empty name.
    const TeamMember* chosen = logic.FindMember(Chosen);
    switch (id)
    {
    case CreateButton: logic.CreateTeam(); return true;
    case KickButton: logic.KickMember(Chosen); return true;
    case LeaderButton: logic.TransferLeader(Chosen); return true;
    case LeaveButton: logic.LeaveTeam(); return true;
    case FriendButton:
        RelationManager::Instance().RequestAddRelation(RelationKind::Friend, chosen ? chosen->Name : u"");
        return true;
    case RenameButton: Rename(); return true;
    case FollowButton: logic.RequestFollow(); return true;
    case AloneButton: logic.StopFollow(); return true;
    case PickButton: PickMenu.OpenBelow(*Find(PickButton)); return true;
    case CommonButton: CommonMenu.OpenBelow(*Find(CommonButton)); return true;
    default: break;
    }
    // An id below FirstRow wraps round to a huge number, so the one comparison below rejects both
    // sides: 510031 gives card 2, while 510020 gives -9 before the cast and fails.
    const auto card = size_t(id - FirstRow);
    if (card < Cards.size())
    {
        Chosen = Cards[card].Role;
        RefreshLater();
    }
    return card < Cards.size();
}

// A player who cannot be asked now does not let the other one wait.
void TeamMainUI::OnTeamInvitation(const TeamInvitation& invitation)
{
    // The invitation is captured by value, because the answer may come long after this call has
    // ended.
    const auto answer = [invitation](bool accepts) { TeamLogic::Instance().AnswerInvite(invitation, accepts); };
    constexpr const char* key = "Team_InviteU";
    const std::u16string text =
        FillText(key, {{u"{%LeaderName}", invitation.InviterName}, {u"{%TeamName}", invitation.TeamName}});
    if (!Wishes.Ask({invitation.Inviter, key, text}, answer))
    {
        answer(false);
    }
}

void TeamMainUI::OnFollowWanted()
{
    // The leader is read now and kept in the answer, so that it goes to the one who asked even if
    // another leads by then.
    const uint32_t leader = TeamLogic::Instance().GetTeamInfo().Leader;
    const auto answer = [leader](bool accepts) { TeamLogic::Instance().AnswerFollow(leader, accepts); };
    constexpr const char* key = "Team_InviteFollow";
    if (!Wishes.Ask({leader, key, GetMessageText(key)}, answer))
    {
        answer(false);
    }
}
