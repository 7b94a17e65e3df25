/*
 * Lists the members of the player's guild, shows the chosen one in detail and carries out what the
 * player wants to do about him. A refresh fills the rows and the notice and then calls ShowMember,
 * which ends in ShowButtons; a new choice enters that path at ShowMember. Clicks that concern a
 * member go through Act with the id chosen at that moment. Leaving the guild and writing its
 * notice need no choice.
 */
#include "core/message/AskPlayer.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/chat/ChatUI.h"
#include "UILogic/guild/ConsortiaMainUI.h"
#include "UILogic/window/RoleTexts.h"

using Words = ConsortiaWords::Kind;

namespace
{
constexpr int32_t MemberList = 390016, FirstDetail = 390017, NoticeText = 390027, NoticeEdit = 390074;
constexpr int32_t TalkButton = 390028, TeamButton = 390029, ElderButton = 390030, KeeperButton = 390031,
                  KickButton = 390032, MasterButton = 390033, LeaveButton = 390034, NoticeButton = 390062;

const std::u16string& GetDutyName(const ConsortiaMember& member)
{
    return ConsortiaConfig::Instance().GetTexts().GetDuty(uint32_t(member.Duty));
}
}

void ConsortiaMemberTab::SetUp(LayoutWindow& guild)
{
    Join(guild);
    Members = RowTable(Find<UI::GUIListBox>(MemberList),
                       RowTable::GetColumns({"T_ConsortiaMemberItemName", "T_ConsortiaMemberItemDuty"}), Font);
    SetHints({{NoticeButton, "WriteWordsTip"}});
    Notice.Open(Find<UI::GUIText>(NoticeText), Find<UI::GUIEditBase>(NoticeEdit), Words::Notice);
    ConsortiaNoticeRegister::Instance().AddListener(this);
}

void ConsortiaMemberTab::Refresh()
{
    std::vector<RowTable::Row> rows;
    for (const auto& [role, member] : GetGuild().GetMemberTable())
    {
        // The last value is true for members who are not present.
        rows.push_back({role, {member.Name, GetDutyName(member)}, !member.IsPresent});
    }
    Members.Show(std::move(rows));
    Notice.Show(GetGuild().GetNotice(Words::Notice), GetGuild().GetId());
    ShowMember();
}

// The texts follow each other.
void ConsortiaMemberTab::ShowMember() const
{
    // Looked up in the guild and not in the row, so for somebody who has left it is null and the
    // details are emptied.
    const ConsortiaMember* member = GetGuild().FindMember(Members.GetChosenId());
    // Ten texts fill the ids 390017 to 390026. The next id, 390027, is the notice, so an eleventh
    // text would overwrite it. The position decides the place: the level, at index 2, goes to
    // 390019.
    std::vector<std::u16string> texts(10);
    if (member)
    {
        const auto write = [](uint32_t number) { return Format(u"%u", number); };
        texts = {member->Name,
                 write(member->Role),
                 write(member->Level),
                 GetDutyName(*member),
                 RoleTexts::GetCalling(member->Look.Job),
                 RoleTexts::GetPeople(member->Look.Race),
                 ConsortiaConfig::Instance().GetTexts().GetTitle(member->Title),
                 write(member->Merit),
                 write(member->Gifts),
                 write(member->Tasks) + u" / " + write(member->MostTasks)};
    }
    for (size_t i = 0; i < texts.size(); ++i)
    {
        Find(FirstDetail + int32_t(i))->SetText(texts[i]);
    }
    ShowButtons();
}

// Those that the player could use about the chosen one.
void ConsortiaMemberTab::ShowButtons() const
{
    const MainConsortia& guild = GetGuild();
    const uint32_t member = Members.GetChosenId();
    const bool isThere = guild.FindMember(member), isOther = isThere && !IsPlayer(member);
    // Two pointers are compared, and isThere keeps two nulls from passing as the chairman when
    // nobody is chosen and the guild has none.
    const bool isMaster = isThere && guild.FindMember(member) == guild.GetChairman();
    // The checks change nothing; they answer with the result that the act would have. A button is
    // enabled when that is the success it stands for.
    const auto mayBe = [&](ConsortiaDuty duty)
    { return guild.CheckDuty(member, duty) == ConsortiaResult::DutyChanged; };
    Find(TalkButton)->SetEnable(isOther);
    Find(TeamButton)->SetEnable(isOther);
    Find(ElderButton)->SetEnable(mayBe(ConsortiaDuty::ViceChairman));
    Find(KeeperButton)->SetEnable(mayBe(ConsortiaDuty::Member));
    // The chairman is excluded here, apart from what CheckKick says.
    Find(KickButton)->SetEnable(isThere && !isMaster && guild.CheckKick(member) == ConsortiaResult::Left);
    Find(MasterButton)->SetEnable(isThere && guild.CheckChairman(member) == ConsortiaResult::ChairmanChanged);
    Find(NoticeButton)->SetVisible(guild.May(ConsortiaAction::WriteNotice));
}

bool ConsortiaMemberTab::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (Members.IsChoice(event))
    {
        ShowMember();
        return true;
    }
    return false;
}

bool ConsortiaMemberTab::OnClick(int32_t id)
{
    switch (id)
    {
    // These six share the chosen member, and Act looks him up again before it does anything.
    case TalkButton:
    case TeamButton:
    case ElderButton:
    case KeeperButton:
    case KickButton:
    case MasterButton: Act(id, Members.GetChosenId()); return true;
    case LeaveButton:
        if (!IsPossible(GetGuild().CheckQuit(), ConsortiaResult::Left))
        {
            return true;
        }
        // The last member is asked whether the guild shall end, as his is the only entry in the
        // table.
        AskPlayer(
            GetMessageText(GetGuild().GetMemberTable().size() == 1 ? "EndConsortiaConfirm" : "QuitConsortiaConfirm"),
            [guild = GetGuild().GetId()]
            {
                // Time passes before he answers. If he was asked in guild 7 and is in guild 9 by
                // then, the yes does nothing.
                if (GetGuild().GetId() == guild)
                {
                    GetGuild().QuitConsortia();
                }
            });
        return true;
    case NoticeButton: Notice.Advance(); return true;
    default: return false;
    }
}

// A question keeps whom it is about.
void ConsortiaMemberTab::Act(int32_t button, uint32_t member) const
{
    // The pointer serves during this call only; what happens after a question goes by the id.
    const ConsortiaMember* found = GetGuild().FindMember(member);
    if (!found)
    {
        return; // he has just left
    }
    // The name is put into the text now, while member and act are copied into the answer. The
    // guild is fetched anew when the player agrees, so nothing in the answer points to this call
    // or to the found member.
    const auto ask = [&](const char* key, void (MainConsortia::*act)(uint32_t)) {
        AskPlayer(FillText(key, {{u"{%name}", found->Name}}), [=] { (GetGuild().*act)(member); });
    };
    switch (button)
    {
    case TalkButton:
        // The guild window makes room before the chat opens.
        ConsortiaMainUI::Instance().Hide();
        ChatUI::Instance().StartPrivateChat(found->Name);
        return;
    case TeamButton: return TeamLogic::Instance().InvitePlayer(found->Name);
    // Changes of duty go out without a question, unlike a kick or a new chairman.
    case ElderButton: return GetGuild().SetDuty(member, ConsortiaDuty::ViceChairman);
    case KeeperButton: return GetGuild().SetDuty(member, ConsortiaDuty::Member);
    case KickButton: return ask("KickFromConsortiaConfirm", &MainConsortia::KickMember);
    case MasterButton: return ask("ChangeChairmanConfirm", &MainConsortia::ChangeChairman);
    default: return;
    }
}
