/*
 * Fills the two lists beside the team, the players in view and those who have applied, and sends
 * the choices made there to TeamLogic. In both tabs Refresh collects rows, gives them to the table
 * and then sets the buttons, since these depend on the chosen row. A new choice in a list sets
 * only the buttons, without building the rows again. The nearby tab also has a filter, which is
 * kept in Wanted and applied while the rows are collected.
 */
#include "UILogic/team/TeamTabs.h"

#include "gui/layout/UILoader.h"
#include "gui/widget/GUICheckBox.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/window/RoleTexts.h"

namespace
{
constexpr int32_t RefreshButton = 510040, FirstFilter = 510041, FilterCount = 3, InviteButton = 510044,
                  JoinButton = 510045, NearbyList = 510046;
constexpr int32_t AcceptButton = 510060, ClearButton = 510061, ApplicantList = 510062;

// A template has them, as pairs in place of a picture's name.
std::vector<RowTable::Column> ReadColumns(std::string_view look)
{
    const std::string& path = UILoader::Instance().GetTemplate(look).Texture;
    // Only what follows the last slash counts; without a slash, rfind + 1 is 0 and the whole name
    // is read. A name that ends in "/0,134,144,212" gives the columns 0 to 134 and 144 to 212.
    const std::vector<int32_t> edges = ParseCommaList(std::string_view(path).substr(path.rfind('/') + 1));
    std::vector<RowTable::Column> columns;
    // A last number without a partner is left out.
    for (size_t i = 0; i + 1 < edges.size(); i += 2)
    {
        columns.push_back({edges[i], edges[i + 1]});
    }
    return columns;
}
}

void NearbyPlayersTab::SetUp(LayoutWindow& team)
{
    Join(team);
    Players = RowTable(Find<UI::GUIListBox>(NearbyList), ReadColumns("T_Team_NearWidget"));
    SetFilter(Filter::All);
    TeamLogic::Instance().AddListener(this);
}

void NearbyPlayersTab::SetFilter(Filter filter)
{
    Wanted = filter;
    // The boxes behave like one switch: the wanted one is checked and the others are cleared.
    // Their ids have to follow the order of Filter.
    for (int32_t i = 0; i < FilterCount; ++i)
    {
        Find<UI::GUICheckBox>(FirstFilter + i)->SetChecked(Filter(i) == filter);
    }
    RefreshLater();
}

void NearbyPlayersTab::Refresh()
{
    const TeamLogic& logic = TeamLogic::Instance();
    std::vector<RowTable::Row> rows;
    GameObjectManager::Instance().ForEach(
        GameObjectType::ProxyPlayer,
        [&](const GameObject& object)
        {
            const auto& player = static_cast<const ProxyPlayer&>(object);
            const std::optional<TeamMembership> team = logic.FindTeamOf(player.GetRoleId());
            // With Alone the left side is false, so only players without a team match; with InTeam
            // it is true and they need one.
            if (Wanted == Filter::All || (Wanted == Filter::InTeam) == team.has_value())
            {
                const char* state = !team ? "Team_UI_Idle" : team->IsLeader ? "Team_UI_Leader" : "Team_UI_Teamer";
                // The name has to stay the first text, because OnClick invites and applies by
                // Texts[0].
                rows.push_back(
                    {player.GetRoleId(),
                     {player.GetName(), Format(u"%u", player.GetLevel()), RoleTexts::GetCalling(player.GetLook().Job),
                      GetMessageText(state), std::u16string(team ? team->Team : u"")}});
            }
        });
    Players.Show(std::move(rows));
    ShowButtons();
}

void NearbyPlayersTab::ShowButtons() const
{
    const TeamLogic& logic = TeamLogic::Instance();
    // Someone without a team may invite as well as a leader, but a plain member may not. Joining
    // is open only to those without a team.
    Find(InviteButton)->SetEnable(Players.GetChosen() && (!logic.HasTeam() || logic.IsLeader()));
    Find(JoinButton)->SetEnable(Players.GetChosen() && !logic.HasTeam());
}

bool NearbyPlayersTab::OnClick(int32_t id)
{
    const RowTable::Row* chosen = Players.GetChosen();
    switch (id)
    {
    case RefreshButton: RefreshLater(); return true;
    case InviteButton:
    case JoinButton:
        // Without a chosen row the click does nothing, yet it still counts as handled.
        if (chosen)
        {
            id == InviteButton ? TeamLogic::Instance().InvitePlayer(chosen->Texts[0])
                               : TeamLogic::Instance().ApplyToJoin(chosen->Texts[0]);
        }
        return true;
    default: return false;
    }
}

bool NearbyPlayersTab::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TabChanged))
    {
        RefreshLater(); // they come and go
    }
    // The -1 keeps other events out of the range below. A check of box 510042 gives 1, which is
    // Alone.
    const int32_t filter = event.Is(UI::GUINotice::Checked) ? event.Element->GetID() - FirstFilter : -1;
    if (0 <= filter && filter < FilterCount)
    {
        SetFilter(Filter(filter));
        return true;
    }
    if (Players.IsChoice(event))
    {
        ShowButtons();
        return true;
    }
    return false;
}

void ApplicantsTab::SetUp(LayoutWindow& team)
{
    Join(team);
    // The pairs stand for name, level and calling, in the order in which Refresh fills the texts.
    Applicants = RowTable(Find<UI::GUIListBox>(ApplicantList), {{0, 134}, {144, 212}, {215, 298}});
    TeamLogic::Instance().AddListener(this);
}

void ApplicantsTab::Refresh()
{
    std::vector<RowTable::Row> rows;
    for (const TeamApplicant& applicant : TeamLogic::Instance().GetApplicants())
    {
        // The role becomes the row's id, by which OnClick accepts the applicant.
        rows.push_back({applicant.Role,
                        {applicant.Name, Format(u"%u", applicant.Level), RoleTexts::GetCalling(applicant.Look.Job)}});
    }
    Applicants.Show(std::move(rows));
    ShowButtons();
}

void ApplicantsTab::ShowButtons() const
{
    const bool isLeader = TeamLogic::Instance().IsLeader();
    Find(AcceptButton)->SetEnable(isLeader && Applicants.GetChosen());
    // Clearing concerns the whole list, so it needs applicants but no chosen row.
    Find(ClearButton)->SetEnable(isLeader && !TeamLogic::Instance().GetApplicants().empty());
}

bool ApplicantsTab::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (Applicants.IsChoice(event))
    {
        ShowButtons();
        return true;
    }
    return false;
}

bool ApplicantsTab::OnClick(int32_t id)
{
    const RowTable::Row* chosen = Applicants.GetChosen();
    if (id == AcceptButton && chosen)
    {
        TeamLogic::Instance().AcceptApplicant(chosen->Id);
    }
    else if (id == ClearButton)
    {
        TeamLogic::Instance().ClearApplicants();
    }
    return id == AcceptButton || id == ClearButton;
}
