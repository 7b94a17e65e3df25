/*
 * Shows the player's relations in tabs of rows, sends his own state and signature, and tells him
 * what becomes of his relations. RelationManager holds the data: when it changes, the tab changes
 * or the window is shown, a refresh is asked for, which closes all rows and builds them again from
 * the list of the current tab. A row keeps just a role number, so hints and menus look the
 * relation up anew each time. Requests and private chat lines arrive as events and are handled
 * whether or not the lists are in view.
 */
#include "UILogic/relation/RelationMainUI.h"

#include "core/message/AskPlayer.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIEditBase.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/social/RelationCfg.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "UILogic/chat/P2PChatUI.h"
#include "UILogic/chat/PlayerMenu.h"
#include "UILogic/window/RoleIndividualUI.h"
#include "UILogic/window/RoleTexts.h"

namespace
{
constexpr int32_t WindowId = 460000, OwnFace = 460001, OwnName = 460002, SignatureEdit = 460003,
                  SignatureButton = 460004, SearchButton = 460006, StateText = 460007, StateButton = 460008,
                  TabBar = 460009, StateWindow = 460010, CloseButton = 460050, RowArea = 460051, MailButton = 460052,
                  GroupButton = 460053, NoticesButton = 460054, OptionsButton = 460055;
constexpr int32_t OtherMenu = 460020; // PlayerMenu takes its place
constexpr int32_t GroupTab = 1;
constexpr float RowHeight = 38;

// With his name before or after it.
void Tell(const char* key, const std::u16string& before, const std::u16string& after = {})
{
    TellPlayerText(key, before + GetMessageText(key) + after);
}

// Level and calling are given only for someone online; otherwise the text of the line stands
// alone.
std::u16string DescribePosition(const Relation& relation)
{
    const std::u16string line = RoleTexts::GetLine(relation.Line);
    return relation.IsOnline() ? RoleTexts::GetLevelAndCalling(relation.Level, relation.Look.Job) + u" " + line : line;
}

// What is not known has no line. Nobody tells of titles, spouses and sworn brothers: their texts stand alone.
std::u16string Describe(const Relation& relation)
{
    const MapConfig* map = MapManager::Instance().FindMapConfig(relation.Map);
    // Each entry has one of three forms: a value follows its heading, an empty string drops the
    // whole line, and nullopt leaves the heading by itself. So the scene vanishes for someone
    // offline or on an unknown map, and the position when no place is known.
    const std::pair<const char*, std::optional<std::u16string>> lines[] = {
        {"Relation_PlayerName", relation.Name},
        {"Relation_PlayerInfo", DescribePosition(relation)},
        {"Relation_ConsortiaName", relation.GuildName},
        {"Relation_Signature", relation.Signature},
        {"Relation_title", std::nullopt},
        {"Relation_Relation", RelationCfg::Instance().GetText(int32_t(relation.Friendliness))},
        {"Relation_consort", std::nullopt},
        {"Relation_brer", std::nullopt},
        {"Relation_Team", relation.TeamName},
        {"Relation_Scene", map && relation.IsOnline() ? map->Caption : u""},
        {"Relation_CurPos", relation.Place ? Format(u"(%d,%d)", relation.Place->x, relation.Place->y) : u""}};
    std::u16string text;
    for (const auto& [key, value] : lines)
    {
        const std::u16string line = value && value->empty() ? u"" : GetMessageText(key) + value.value_or(u"");
        // The break goes in only between two lines that have text, so a dropped entry leaves no
        // gap: without a guild name, the signature follows directly below the info.
        text += (text.empty() || line.empty() ? u"" : u"\n") + line;
    }
    return text;
}

// Without a portrait of his, the layout's picture stays.
void ShowPortrait(UI::IGUIElement& widget, const RoleLook& look)
{
    if (const std::string portrait = RoleIndividualUI::GetPortraitTexture(look); !portrait.empty())
    {
        RoleIndividualUI::ShowFace(widget, portrait);
    }
}
}

void RelationMainUI::SetUp()
{
    Open("RelationUI.xml", WindowId);
    // The number of the menu's entry is cast straight to RelationState, so the entries in the
    // layout must be numbered as the states are.
    States.SetUp("RelationUI.xml", StateWindow,
                 [](int32_t state) { RelationManager::Instance().SetMyState(RelationState(state)); });
    FindOptional(OtherMenu)->SetVisible(false);
    SetCloseButtons({CloseButton});
    SetHints({{SignatureButton, "Relation_SignatureBtn"},
              {SearchButton, "Relation_SearchBtn"},
              {MailButton, "Relation_EmailBtn"},
              {GroupButton, "Relation_CreateGroupBtn"},
              {NoticesButton, "Relation_PersonalsBtn"},
              {OptionsButton, "Relation_SetBtn"}});
    constexpr int32_t mostUnits = 20;
    Find<UI::GUIEditBase>(SignatureEdit)->SetMaxText(mostUnits);
    Find(SignatureEdit)->SetEventReceiver(this); // the Enter key, too
    Tabs = Find<UI::GUITabBar>(TabBar);
    Tabs->SetTabEnable(GroupTab, false); // nothing makes groups
    Area = Find<UI::GUIContainer>(RowArea);
    // From here on events can arrive, so the widgets that a refresh uses, Tabs and Area, are found
    // before this.
    RelationManager::Instance().AddListener(this);
    ChatLogic::Instance().AddListener(this);
    LuaSystem::Instance().Bind("UIShow.ShowRelationUI", [] { Instance().Toggle(); });
}

// Name, portrait and signature are filled in here and not in Refresh: a change in the lists while
// the player is typing does not overwrite his signature. Text that he typed but did not store is
// replaced at the next showing.
void RelationMainUI::OnShown()
{
    const Player& player = GetMainPlayer();
    Find(OwnName)->SetText(player.GetName());
    ShowPortrait(*Find(OwnFace), player.GetLook());
    Find(SignatureEdit)->SetText(RelationManager::Instance().GetMySignature());
    RefreshLater();
}

std::optional<RelationKind> RelationMainUI::GetKind() const
{
    using enum RelationKind;
    // In the order of the tabs; the second, GroupTab, has no list. The index is unsigned, so a tab
    // of -1 becomes a huge number and also ends as nullopt.
    constexpr std::optional<RelationKind> kinds[] = {Friend, std::nullopt, Blocked, Foe, Recent};
    const auto tab = size_t(Tabs->GetCurrentTab());
    return tab < std::size(kinds) ? kinds[tab] : std::nullopt;
}

void RelationMainUI::Refresh()
{
    const RelationManager& relations = RelationManager::Instance();
    Find(StateText)->SetText(GetMessageText(Format("Relation_Status_%d", int32_t(relations.GetMyState()))));
    // The exchange empties Rows before the new ones are added. AddRow counts on that, since it
    // places each row by the number already there.
    for (const UI::ElementRef<>& row : std::exchange(Rows, {}))
    {
        row->Close();
    }
    const std::optional<RelationKind> kind = GetKind();
    for (const Relation* relation : kind ? relations.GetRelations(*kind) : std::vector<const Relation*>())
    {
        AddRow(*relation);
    }
    // Shown for an empty friend list alone; other tabs stay blank when they have no rows.
    FindOptional("NoFriend")->SetVisible(kind == RelationKind::Friend && Rows.empty());
}

void RelationMainUI::AddRow(const Relation& relation)
{
    const UI::ElementRef<> row =
        MakeWidget(UILoader::Instance().GetTemplate("T_HighButton"), *Area, UI::GUIElementType::Button);
    const auto make = [&row](std::string_view look) -> UI::ElementRef<>
    { return MakeWidget(UILoader::Instance().GetTemplate(look), *row); };
    // Must come before the row joins the list: the fourth one finds three there and gets 3 * 38 =
    // 114 as its top.
    row->SetPosition({0, RowHeight * float(Rows.size())});
    // FindRelation gets back from the row to the relation by this number, together with the kind
    // of the tab.
    row->SetUserID(int32_t(relation.Role));
    Rows.push_back(row);
    ShowPortrait(*make("T_PlayerPic"), relation.Look);
    make("T_NameText")->SetText((relation.IsUnread ? u"|cff00ff00 (*^__^*) " : u"") + relation.Name);
    make("T_InfoText")->SetText(DescribePosition(relation));
    const std::string state = Format("T_Reltn_Status_%d", int32_t(relation.State));
    // Someone offline or hidden gets no picture of his state, and neither does a state without a
    // template; hence the search before GetTemplate.
    if (relation.IsOnline() && relation.State != RelationState::Hidden && UILoader::Instance().FindTemplate(state))
    {
        make(state)->SetRect(UILoader::Instance().GetTemplate("T_Reltn_Status_0").Rectangle); // the place of all
    }
}

// Only direct children of the area count as rows; a text or portrait inside a row gives null. The
// tab must still be the one for which the rows were made, since the kind comes from there.
const Relation* RelationMainUI::FindRelation(const UI::IGUIElement& row) const
{
    const std::optional<RelationKind> kind = GetKind();
    return kind && row.GetParent() == Area.Get()
               ? RelationManager::Instance().FindRelation(*kind, uint32_t(row.GetUserID()))
               : nullptr;
}

std::u16string RelationMainUI::GetHint(const UI::IGUIElement& element) const
{
    const Relation* relation = FindRelation(element);
    if (!relation)
    {
        return LayoutWindow::GetHint(element);
    }
    switch (relation->Kind)
    {
    case RelationKind::Friend: return Describe(*relation);
    // A foe is described in full only while his place is known; otherwise a fixed text takes its
    // place.
    case RelationKind::Foe: return relation->Place ? Describe(*relation) : GetMessageText("Relation_Item");
    default: return u"";
    }
}

bool RelationMainUI::OnClick(int32_t id)
{
    switch (id)
    {
    case StateButton: States.OpenBelow(*Find(StateButton)); return true;
    case SignatureButton: StoreSignature(); return true;
    default: return false;
    }
}

// Reached by the button and by the Enter key. Giving up the focus ends the typing in both cases.
void RelationMainUI::StoreSignature()
{
    RelationManager::Instance().SetMySignature(Find(SignatureEdit)->GetText());
    UI::GUIManager::Instance().KillFocus(*Find(SignatureEdit));
}

bool RelationMainUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.IsRelease(VK_RETURN))
    {
        StoreSignature();
        return true;
    }
    if (event.Is(UI::GUINotice::TabChanged))
    {
        // Otherwise the new list would open at the offset to which the last one was scrolled.
        Area->ScrollToTop();
        RefreshLater();
        return true;
    }
    const Relation* relation = event.Is(UI::GUINotice::RightClicked) ? FindRelation(*event.Element) : nullptr;
    if (relation)
    {
        OpenMenu(*relation);
    }
    // The pointer serves as the answer: the event counts as handled only if a right click hit a
    // row.
    return relation;
}

void RelationMainUI::OpenMenu(const Relation& relation)
{
    // Kind and role are copied, because the relation may have left the list by the time the player
    // picks the entry or answers the question.
    const auto remove = [kind = relation.Kind, role = relation.Role]
    { RelationManager::Instance().DeleteRelation(kind, role); };
    // The outer function is used only within this call and may refer to its surroundings. The one
    // it returns lives on in the menu, so it holds its own copies of the text and of the removal.
    const auto ask = [&](const char* question)
    { return [text = relation.Name + GetMessageText(question), remove] { AskPlayer(text, remove); }; };
    PlayerMenu& menu = PlayerMenu::Instance();
    // Friends and foes are removed only after a question, the blocked at once. Recent ones get a
    // menu without an entry for removal.
    switch (relation.Kind)
    {
    case RelationKind::Friend:
        return menu.OpenFor(relation.Name, {"Relation_DelFriend", ask("Relation_WantDelFriend")});
    case RelationKind::Blocked: return menu.OpenFor(relation.Name, {"Relation_DelBlacklist", remove});
    case RelationKind::Foe: return menu.OpenFor(relation.Name, {"Relation_DelFoe", ask("Relation_WantDelFoe")});
    case RelationKind::Recent: return menu.OpenFor(relation.Name);
    }
}

void RelationMainUI::OnRelationAdded(const Relation& relation)
{
    if (relation.Kind == RelationKind::Foe)
    {
        Tell("Relation_AddFoeOK", relation.Name);
    }
}

void RelationMainUI::OnRelationRemoved(const Relation& relation)
{
    // Indexed by RelationKind, so the order must follow its values, and a new kind needs a key
    // here.
    constexpr const char* keys[] = {"Relation_DelFriended", "Relation_DelBlacklisted", "Relation_DelFoeed",
                                    "Relation_DelLasted"};
    Tell(keys[size_t(relation.Kind)], u"", relation.Name);
}

// When the player cannot be asked now, the other one gets a refusal at once. The player reads who it was, and can ask
// him.
void RelationMainUI::OnRelationWanted(const RelationRequest& request)
{
    // The request is copied, since the player's answer may come long after this call has returned.
    const auto answer = [request](bool accepts) { RelationManager::Instance().AnswerAddRequest(request, accepts); };
    constexpr const char* key = "Relation_WantAddFriend";
    if (!Wishes.Ask({request.AskerRole, key, request.Asker + GetMessageText(key)}, answer))
    {
        answer(false);
    }
}

void RelationMainUI::OnRelationAnswer(const RelationAnswer& answer)
{
    using enum RelationAnswer::Result;
    // Indexed by RelationKind as well, but without a text for Recent; the check of the size below
    // keeps that kind silent.
    constexpr const char* accepted[] = {"Relation_AddFriendedOK", "Relation_AddBlacklistOK", "Relation_AddFoeOK"};
    switch (answer.Given)
    {
    case Accepted:
        if (size_t(answer.Kind) < std::size(accepted))
        {
            Tell(accepted[size_t(answer.Kind)], answer.Asked);
        }
        return;
    case Refused: return Tell("Relation_AddFriendedDeny", answer.Asked);
    case TargetOffline: return TellPlayer("Relation_PlayerOffline");
    case IsListed: return TellPlayer("Relation_RltnReq_ListExisted");
    case IsBlocked: return TellPlayer("Relation_RltnReq_MyBlacked");
    case IsFoe: return TellPlayer("Relation_RltnReq_MyFoed");
    case HasBlockedPlayer: return TellPlayer("Relation_RltnReq_TargetBlacked");
    case IsFoeOfPlayer: return TellPlayer("Relation_RltnReq_TargetFoed");
    case OwnListFull: return TellPlayer("Relation_RltnReq_MyListFull");
    case OtherListFull: return TellPlayer("Relation_RltnReq_TargetListFull");
    }
}

// He may not look at his lists for hours.
void RelationMainUI::OnChatRecord(const ChatRecord& line)
{
    // The test of the target leaves out lines that the player himself wrote to others. With a chat
    // window open for the speaker, he sees the line there and needs no notice.
    if (IsPrivateTalk(line.Channel) && line.Target == GetMainPlayer().GetName() &&
        !P2PChatUI::Instance().IsOpenWith(line.Speaker))
    {
        RelationManager::Instance().SetMark(line.Speaker, true);
        TellPlayer("Relation_PrivateLine", {{u"{%name}", line.Speaker}});
    }
}
