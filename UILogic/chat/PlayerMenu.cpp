#include "UILogic/chat/PlayerMenu.h"

#include "core/config/FrameInfo.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/object/GameObjectManager.h"
#include "logic/social/guild/ConsortiaManager.h"
#include "logic/social/RelationManager.h"
#include "logic/social/team/TeamLogic.h"
#include "logic/trade/TradeManager.h"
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
}

bool PlayerMenu::IsOffered(int32_t id) const
{
    const auto is = [this](RelationKind kind) { return RelationManager::Instance().FindByName(kind, Name) != nullptr; };
    const TeamLogic& team = TeamLogic::Instance();
    switch (id)
    {
    case RemoveButton: return !Find(RemoveButton)->GetText().empty();
    case FriendButton: return !is(RelationKind::Friend) && !is(RelationKind::Foe);
    case TalkButton:
    case BlockButton: return !is(RelationKind::Blocked);
    case JoinButton: return !is(RelationKind::Blocked) && !team.HasTeam();
    case InviteButton:
        return !is(RelationKind::Blocked) && (!team.HasTeam() || team.IsLeader()) &&
               std::ranges::find(team.GetTeamInfo().Members, Name, &TeamMember::Name) ==
                   team.GetTeamInfo().Members.end();
    case GuildButton:
        return !is(RelationKind::Blocked) && GetGuild().May(ConsortiaAction::InviteMember) &&
               std::ranges::none_of(GetGuild().GetMemberTable(),
                                    [this](const auto& entry) { return entry.second.Name == Name; });
    case TradeButton: return !is(RelationKind::Blocked) && GameObjectManager::Instance().FindProxyPlayerByName(Name);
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
    // In the order of the layout; those below a hidden one move up.
    constexpr float margin = 6;
    float bottom = margin;
    for (UI::IGUIElement* button : GetWindow()->GetChildren())
    {
        const bool isOffered = IsOffered(button->GetID());
        button->SetVisible(isOffered);
        if (isOffered)
        {
            button->SetPosition({margin, bottom});
            bottom = button->GetLocalRect().Bottom;
        }
    }
    UI::GUIRect place = GetWindow()->GetLocalRect();
    place.Bottom = place.Top + bottom + margin;
    GetWindow()->SetRect(place);
    const Window::Point pointer = CurrentFrame.CursorPos;
    ShowAt({float(pointer.X) - 10, float(pointer.Y) - 10});
}

bool PlayerMenu::OnClick(int32_t id)
{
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
