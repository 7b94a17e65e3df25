/*
 * Offers what can be done with one named player and passes the chosen entry to the manager in
 * charge. SetUp remembers the places of the entries once; each opening then asks IsOffered for
 * every entry and packs those that apply from the top. OpenFor must set the name and the text of
 * the removal entry before Arrange, as IsOffered reads both.
 */
#include "UILogic/chat/PlayerMenu.h"

#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/social/RelationManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/trade/TradeManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/chat/ChatUI.h"

#include <algorithm>

namespace
{
constexpr int32_t WindowId = 880000, JoinButton = 880001, InviteButton = 880002, RemoveButton = 880003,
                  FriendButton = 880004, TalkButton = 880005, BlockButton = 880006, GuildButton = 880007,
                  TradeButton = 880008;
}

void PlayerMenu::SetUp()
{
    Open("ChatCfg.xml", WindowId);
    const UI::GUIRect frame = GetWindow()->GetRect();
    // Counts through the ids, so they must stay consecutive, with JoinButton the lowest and
    // TradeButton the highest. The layout may lack some of them.
    for (int32_t id = JoinButton; id <= TradeButton; ++id)
    {
        if (const UI::ElementRef<> button = FindOptional(id))
        {
            // Kept relative to the window, which moves: a button at 110, 80 in a window at 100, 50
            // has its place at 10, 30.
            Entries.push_back({button, button->GetRect().MovedBy(UI::GUIPoint() - frame.GetPosition())});
        }
    }
    // Arrange fills the places from the top, and the order of the ids need not be that on the
    // screen.
    std::ranges::sort(Entries, {}, [](const Entry& entry) { return entry.Place.Top; });
    // The space below the lowest entry: a height of 200 with the last entry ending at 185 leaves
    // 15.
    Margin = Entries.empty() ? 0 : frame.GetHeight() - Entries.back().Place.Bottom;
}

bool PlayerMenu::IsOffered(int32_t id) const
{
    const auto is = [this](RelationKind kind) { return RelationManager::Instance().FindByName(kind, Name) != nullptr; };
    // A foe gets no offer of friendship, team or guild, but talk and trade remain open. For a
    // blocked player only friendship and the removal entry can still be offered.
    const bool isBlocked = is(RelationKind::Blocked), isFoe = is(RelationKind::Foe), isWelcome = !isBlocked && !isFoe;
    const TeamLogic& team = TeamLogic::Instance();
    switch (id)
    {
    // The text doubles as the switch: OpenFor leaves it empty when the caller gives no removal.
    case RemoveButton: return !Find(RemoveButton)->GetText().empty();
    case FriendButton: return !is(RelationKind::Friend) && !isFoe;
    case TalkButton:
    case BlockButton: return !isBlocked;
    case JoinButton: return isWelcome && !team.HasTeam();
    case InviteButton:
        // A player without a team may invite as well; within one, only its leader may. Who is in
        // the team already is not invited again.
        return isWelcome && (!team.HasTeam() || team.IsLeader()) &&
               std::ranges::find(team.GetTeamInfo().Members, Name, &TeamMember::Name) ==
                   team.GetTeamInfo().Members.end();
    case GuildButton:
        return isWelcome && GetGuild().May(ConsortiaAction::InviteMember) &&
               std::ranges::none_of(GetGuild().GetMemberTable(),
                                    [this](const auto& entry) { return entry.second.Name == Name; });
    case TradeButton: return !isBlocked && GameObjectManager::Instance().FindProxyPlayerByName(Name);
    default: return false;
    }
}

void PlayerMenu::OpenFor(const std::u16string& name, ListRemoval removal)
{
    if (name.empty() || name == GetMainPlayer().GetName())
    {
        return;
    }
    Name = name;
    Remove = std::move(removal);
    Find(RemoveButton)->SetText(Remove.TextKey ? GetMessageText(Remove.TextKey) : u"");
    Arrange();
    constexpr UI::GUIPoint inside{10, 10}; // the pointer is on the first entry
    ShowAt(UI::GUIManager::Instance().GetPointer() - inside);
}

// What is offered moves up into the places that the layout has, and the window ends below it.
void PlayerMenu::Arrange()
{
    const UI::GUIPoint corner = GetWindow()->GetRect().GetPosition();
    float bottom = 0;
    // The next place to fill. With tops at 10, 40 and 70 and the second entry not offered, the
    // third moves up to 40. It advances only with an offered entry, so it never overtakes the
    // loop.
    auto free = Entries.begin();
    for (const auto& [button, place] : Entries)
    {
        const bool isOffered = IsOffered(button->GetID());
        button->SetVisible(isOffered);
        if (isOffered)
        {
            const UI::GUIPoint goal = corner + free->Place.GetPosition();
            // Moves the button by the difference between two rectangles of the same kind, as
            // GetPosition need not count from the same origin as GetRect.
            button->SetPosition(button->GetPosition() + goal - button->GetRect().GetPosition());
            bottom = (free++)->Place.Bottom;
        }
    }
    UI::GUIRect frame = GetWindow()->GetLocalRect();
    // With nothing offered, bottom stays 0 and only the margin is left.
    frame.Bottom = frame.Top + bottom + Margin;
    GetWindow()->SetRect(frame);
}

bool PlayerMenu::OnClick(int32_t id)
{
    // The menu closes before the action, which may open a window of its own, as StartPrivateChat
    // does.
    Hide();
    switch (id)
    {
    case RemoveButton: Remove.Act(); return true;
    case FriendButton: RelationManager::Instance().RequestAddRelation(RelationKind::Friend, Name); return true;
    case TalkButton: ChatUI::Instance().StartPrivateChat(Name); return true;
    case BlockButton: RelationManager::Instance().AskToBlacklist(Name); return true;
    case JoinButton: TeamLogic::Instance().ApplyToJoin(Name); return true;
    case InviteButton: TeamLogic::Instance().InvitePlayer(Name); return true;
    case GuildButton: ConsortiaManager::Instance().InviteMember(Name); return true;
    case TradeButton: TradeManager::Instance().RequestTrade(Name); return true;
    default: return false;
    }
}
