/*
 * Lists the alliances and the guilds in the chosen one, and handles joining, leaving, removing a
 * guild and writing the notice. A refresh rebuilds the alliances from two sources, the list of
 * unions and the known guilds, and then calls ShowUnion for the second list and the notice. A
 * choice among the alliances calls ShowUnion too, and requests more about that alliance. The two
 * lists keep separate choices: joining goes by the first, removing a guild by the second.
 */
#include "core/message/AskPlayer.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/UnionManager.h"
#include "UILogic/guild/ConsortiaTabs.h"

using Words = ConsortiaWords::Kind;

namespace
{
constexpr int32_t AllianceList = 390054, NoticeText = 390055, GuildList = 390056, NoticeEdit = 390076;
constexpr int32_t JoinButton = 390057, LeaveButton = 390058, KickButton = 390059, NoticeButton = 390064;
}

void ConsortiaUnionTab::SetUp(LayoutWindow& guild)
{
    Join(guild);
    Unions = RowTable(Find<UI::GUIListBox>(AllianceList),
                      RowTable::GetColumns({"T_ConsortiaUnionItemName", "T_ConsortiaUnionItemConsMaserName",
                                            "T_ConsortiaUnionItemMemberCount", "T_ConsortiaUnionItemCreateCons"}),
                      Font);
    Guilds = RowTable(Find<UI::GUIListBox>(GuildList),
                      RowTable::GetColumns({"T_ConsortiaUnionMemberItemName", "T_ConsortiaUnionMemberItemConsMaster"}),
                      Font);
    SetHints({{NoticeButton, "WriteWordsTip"}});
    Notice.Open(Find<UI::GUIText>(NoticeText), Find<UI::GUIEditBase>(NoticeEdit), Words::UnionNotice);
    ConsortiaNoticeRegister::Instance().AddListener(this);
}

void ConsortiaUnionTab::EnableRequests() const
{
    // Joining is the one wish here whose button is disabled while it waits.
    Find(JoinButton)->SetEnable(true);
}

void ConsortiaUnionTab::OnConsortiaResult(ConsortiaResult result, const std::u16string&)
{
    // Refusals belong to the same ten as the success, so they free the button too.
    if (IsAmong(result, ConsortiaResult::AppliedToUnion))
    {
        Find(JoinButton)->SetEnable(true);
    }
}

void ConsortiaUnionTab::Refresh()
{
    // Collected once, and searched again for each alliance below.
    const std::vector<Consortia> guilds = ConsortiaManager::Instance().CollectConsortias();
    std::vector<RowTable::Row> rows;
    for (const Union& alliance : UnionManager::Instance().GetUnionList())
    {
        // Leader is the id of a guild. That guild gives its chairman to the second column and its
        // own name to the fourth; while it is not among the known guilds, both stay empty.
        const auto leader = std::ranges::find(guilds, alliance.Leader, &Consortia::Id);
        // Counts the known guilds that name this alliance: with the values 5, 5 and 0, alliance 5
        // has two.
        const auto count = std::ranges::count(guilds, alliance.Id, &Consortia::Union);
        rows.push_back({alliance.Id,
                        {alliance.Name, leader == guilds.end() ? u"" : leader->ChairmanName, Format(u"%u", count),
                         leader == guilds.end() ? u"" : leader->Name}});
    }
    Unions.Show(std::move(rows));
    // The player's own alliance is the first choice, but one that he has chosen himself survives
    // the refresh.
    if (Unions.GetChosenId() == 0)
    {
        Unions.Choose(GetGuild().GetUnion());
    }
    const MainConsortia& guild = GetGuild();
    const bool hasUnion = guild.GetUnion() != 0;
    // Joining and leaving exclude each other through hasUnion, so at most one of the two buttons
    // is visible, and neither without the right to it.
    Find(JoinButton)->SetVisible(!hasUnion && guild.May(ConsortiaAction::JoinUnion));
    Find(LeaveButton)->SetVisible(hasUnion && guild.May(ConsortiaAction::LeaveUnion));
    Find(KickButton)->SetVisible(UnionManager::Instance().LeadsUnion());
    ShowUnion();
}

void ConsortiaUnionTab::ShowUnion()
{
    const uint32_t chosen = Unions.GetChosenId();
    const Union* alliance = UnionManager::Instance().FindUnion(chosen);
    // The chosen id is the owner of the notice, so choosing another alliance closes a field that
    // is open, while a refresh of the same one does not.
    Notice.Show(alliance ? alliance->Notice : u"", chosen);
    // Without the test for 0, no choice and no alliance would be taken for the player's own.
    const bool isOwn = chosen != 0 && chosen == GetGuild().GetUnion();
    Find(NoticeButton)->SetVisible(isOwn && GetGuild().May(ConsortiaAction::WriteUnionNotice));
    std::vector<RowTable::Row> rows;
    // An unknown alliance gives an empty list, which removes the guilds of the one shown before.
    for (const Consortia& guild :
         alliance ? UnionManager::Instance().CollectConsortias(chosen) : std::vector<Consortia>())
    {
        rows.push_back({guild.Id, {guild.Name, guild.ChairmanName}});
    }
    Guilds.Show(std::move(rows));
}

bool ConsortiaUnionTab::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (Unions.IsChoice(event))
    {
        ShowUnion();
        UnionManager::Instance().RequestUnionDetail(Unions.GetChosenId());
        return true;
    }
    return false;
}

bool ConsortiaUnionTab::OnClick(int32_t id)
{
    const uint32_t chosen = Unions.GetChosenId();
    // Read in the case of KickButton alone, after IsChosen has turned away id 0.
    const RowTable::Row* guild = Guilds.GetChosen();
    switch (id)
    {
    case JoinButton:
        if (IsChosen(chosen) && UnionManager::Instance().ApplyToUnion(chosen))
        {
            Find(JoinButton)->SetEnable(false);
        }
        return true;
    case LeaveButton:
        AskPlayer(GetMessageText("QuitUnionConfirm"),
                  [alliance = GetGuild().GetUnion()]
                  {
                      // The question is about the alliance he was in when he clicked. If his guild
                      // has left it or joined another by the time he answers, nothing is sent.
                      if (GetGuild().GetUnion() == alliance)
                      {
                          UnionManager::Instance().QuitUnion();
                      }
                  });
        return true;
    case KickButton:
        if (IsChosen(Guilds.GetChosenId()))
        {
            // The first text of a row is the guild's name, as ShowUnion fills it. The id is copied
            // for the answer, because a refresh may replace the rows while the question is open.
            AskPlayer(FillText("KickFromUnionConfirm", {{u"{%consortia}", guild->Texts[0]}}),
                      [kicked = guild->Id] { UnionManager::Instance().KickConsortia(kicked); });
        }
        return true;
    case NoticeButton: Notice.Advance(); return true;
    default: return false;
    }
}
