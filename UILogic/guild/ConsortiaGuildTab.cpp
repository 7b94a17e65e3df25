/*
 * Lists the known guilds with the details of the chosen one, and sends the player's wish to join a
 * guild or to bring one into his alliance. A refresh rebuilds the rows and then the details. A
 * choice draws what is already known and then requests more about that guild. A button whose wish
 * has gone out stays disabled until a result of the same ten arrives or EnableRequests is called.
 */
#include "Lib_Base/Inc/Format.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/UnionManager.h"
#include "UILogic/guild/ConsortiaTabs.h"

using Words = ConsortiaWords::Kind;

namespace
{
constexpr int32_t GuildList = 390035, WordsText = 390051, WordsEdit = 390075;
constexpr int32_t JoinButton = 390052, AllyButton = 390053, WordsButton = 390063;
// The list and the details both read this index, so a row and its details show the same number.
constexpr size_t Gifts = 3; // among a guild's values
}

void ConsortiaGuildTab::SetUp(LayoutWindow& guild)
{
    Join(guild);
    Guilds = RowTable(Find<UI::GUIListBox>(GuildList),
                      RowTable::GetColumns({"T_ConsortiaItemName", "T_ConsortiaItemPreContri", "T_ConsortiaItemUnion"}),
                      Font);
    SetHints({{WordsButton, "WriteWordsTip"}});
    // Has to come before the first refresh, as Declaration.Show writes through the elements handed
    // over here.
    Declaration.Open(Find<UI::GUIText>(WordsText), Find<UI::GUIEditBase>(WordsEdit), Words::Declaration);
    ConsortiaNoticeRegister::Instance().AddListener(this);
}

void ConsortiaGuildTab::EnableRequests() const
{
    Find(JoinButton)->SetEnable(true);
    Find(AllyButton)->SetEnable(true);
}

void ConsortiaGuildTab::OnConsortiaResult(ConsortiaResult result, const std::u16string&)
{
    // A refusal frees the button just as a success does, because the tens are compared: codes 20
    // and 23 both give 2, while 31 gives 3 and leaves the button waiting.
    if (IsAmong(result, ConsortiaResult::Applied))
    {
        Find(JoinButton)->SetEnable(true);
    }
    if (IsAmong(result, ConsortiaResult::GuildInvited))
    {
        Find(AllyButton)->SetEnable(true);
    }
}

void ConsortiaGuildTab::Refresh()
{
    std::vector<RowTable::Row> rows;
    for (const Consortia& guild : ConsortiaManager::Instance().CollectConsortias())
    {
        rows.push_back({guild.Id, {guild.Name, Format(u"%u", guild.Values[Gifts]), guild.UnionName}});
    }
    Guilds.Show(std::move(rows));
    // Steps in when nothing is chosen, so a refresh does not take the player away from another
    // guild that he is reading about.
    if (Guilds.GetChosenId() == 0)
    {
        Guilds.Choose(GetGuild().GetId());
    }
    Find(JoinButton)->SetVisible(!GetGuild().HasConsortia());
    Find(AllyButton)->SetVisible(UnionManager::Instance().LeadsUnion());
    ShowGuild();
}

void ConsortiaGuildTab::ShowGuild()
{
    // A guild that is not found becomes an empty one. With id 0, write gives empty texts instead
    // of zeros, so the details go blank rather than keep those of the guild before.
    const Consortia guild = ConsortiaManager::Instance().FindConsortia(Guilds.GetChosenId()).value_or(Consortia());
    const auto write = [&](uint32_t number) { return guild.Id == 0 ? u"" : Format(u"%u", number); };
    ShowDetails({{390038, guild.Name},
                 {390036, guild.ChairmanName},
                 {390042, guild.UnionName},
                 {390039, write(guild.Level)},
                 {390045, write(guild.MemberCount)},
                 {390048, write(guild.SeniorCount)},
                 {390037, write(guild.Values[0])},
                 {390040, write(guild.Values[1])},
                 {390043, write(guild.Values[2])},
                 {390046, write(guild.Values[Gifts])},
                 {390049, write(guild.Values[4])},
                 {390041, write(guild.Resources[0])},
                 {390044, write(guild.Resources[1])},
                 {390047, write(guild.Resources[2])},
                 {390050, write(guild.Resources[3])}});
    Declaration.Show(guild.Declaration, guild.Id);
    // Id 0 is ruled out first, or no choice and no guild would count as the same guild.
    const bool isOwn = guild.Id != 0 && guild.Id == GetGuild().GetId();
    Find(WordsButton)->SetVisible(isOwn && GetGuild().May(ConsortiaAction::WriteDeclaration));
}

bool ConsortiaGuildTab::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (Guilds.IsChoice(event))
    {
        ShowGuild();
        ConsortiaManager::Instance().RequestConsortiaDetail(Guilds.GetChosenId());
        return true;
    }
    return false;
}

bool ConsortiaGuildTab::OnClick(int32_t id)
{
    const uint32_t chosen = Guilds.GetChosenId();
    switch (id)
    {
    case JoinButton:
        // Without a choice IsChosen tells the player and no wish is sent. The button is disabled
        // when the manager reports success, so after a failed attempt he can click again at once.
        if (IsChosen(chosen) && ConsortiaManager::Instance().ApplyToJoin(chosen))
        {
            Find(JoinButton)->SetEnable(false);
        }
        return true;
    case AllyButton:
        if (IsChosen(chosen) && UnionManager::Instance().InviteConsortia(chosen))
        {
            Find(AllyButton)->SetEnable(false);
        }
        return true;
    case WordsButton: Declaration.Advance(); return true;
    default: return false;
    }
}
