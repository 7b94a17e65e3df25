/*
 * Lists the guild's buildings of chosen kinds in a window, one row with a button for each, and
 * opens a building's own window on a click. ShowKinds remembers the kinds and asks for a refresh;
 * Refresh then gathers the buildings, makes new rows only when the list has changed, and writes
 * each state anew. A row's number ties its place, its button's id and its entry in Rows together,
 * so AddRow and OnClick must count alike. SetUp comes first, since ShowKinds and AddRow use Area
 * unchecked.
 */
#include "UILogic/guild/SubBuildingListUI.h"

#include "core/message/TellPlayer.h"
#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/guild/ConsortiaManager.h"
#include "UILogic/guild/BuildingWindowRegistry.h"
#include "UILogic/tooltip/ShowIcon.h"

constexpr int32_t WindowId = 390250, RowArea = 390251, FirstButton = 390252;

namespace
{
// Those that stand or are ordered, and one that could be.
std::vector<BuildingId> GetBuildings(BuildingKind kind)
{
    std::vector<BuildingId> buildings = GetGuild().GetBuildingManager().GetBuildings(kind);
    const BuildingKindRecord* record = ConsortiaConfig::Instance().FindBuildingKind(kind);
    // A kind without a record has no known limit, so it gets a free place only while it has no
    // building at all.
    if (buildings.empty() || (record && buildings.size() < record->Limit))
    {
        BuildingId next{kind};
        // The first free index is taken, so a gap is filled before the end: with 0 and 2 in use, a
        // search from 0 stops at 1.
        while (std::ranges::find(buildings, next) != buildings.end())
        {
            ++next.Index;
        }
        buildings.push_back(next);
    }
    return buildings;
}

std::u16string DescribeState(const BuildingId& id)
{
    const BuildingManager& buildings = GetGuild().GetBuildingManager();
    const ConsortiaConfig& rules = ConsortiaConfig::Instance();
    const uint8_t level = buildings.GetLevel(id);
    const ConstructionSlot* site = buildings.FindSite(id);
    const BuildingLevelRecord* next = rules.FindBuildingLevel(id.Kind, level + 1u);
    const auto& waiting = buildings.GetWaitingList();
    const bool waits = std::ranges::find(waiting, id) != waiting.end();
    // Work goes before level: a building of level 3 with a site shows as being built, not as
    // standing.
    const char* key = site         ? "InBuildBuildingInfo"
                      : waits      ? "WaitBuildingInfo"
                      : level == 0 ? "NotExistBuildingInfo"
                                   : "ExistBuildingInfo";
    // For a site the time is the hour when it is ready, for the others how long the next level
    // takes, and 0 if that has no record.
    return FillText(key, {{u"{%level}", Format(u"%u", level)},
                          {u"{%max_level}", Format(u"%u", rules.GetMaxLevel(id.Kind))},
                          {u"{%time}", site ? TimeTools::FormatClock(site->ReadyTime)
                                            : TimeTools::FormatDuration(next ? next->Seconds : 0)}});
}
}

void SubBuildingListUI::SetUp()
{
    Open("ConsortiaBuildings.xml", WindowId);
    Area = Find<UI::GUIContainer>(RowArea);
    ConsortiaNoticeRegister::Instance().AddListener(this);
}

void SubBuildingListUI::ShowKinds(const std::vector<BuildingKind>& kinds)
{
    Hide();
    // A free place counts too, so a kind with nothing built yet also opens its window at once.
    // Kinds and Rows then stay as they were.
    if (kinds.size() == 1 && GetBuildings(kinds[0]).size() == 1)
    {
        return BuildingWindowRegistry::Instance().OpenFor(GetBuildings(kinds[0])[0]);
    }
    BuildingWindowRegistry::Instance().HideAll(); // which have the same place
    Kinds = kinds;
    Area->ScrollToTop();
    RefreshLater();
    Show();
}

void SubBuildingListUI::Refresh()
{
    if (!GetGuild().HasConsortia())
    {
        return Hide();
    }
    std::vector<BuildingId> buildings;
    for (const BuildingKind kind : Kinds)
    {
        std::ranges::copy(GetBuildings(kind), std::back_inserter(buildings));
    }
    // Whatever else changes, a button stays under the player's finger.
    if (!std::ranges::equal(Rows, buildings, {}, &Row::Building))
    {
        // Rows has to be empty before AddRow runs, which takes place and id from its size.
        std::ranges::for_each(std::exchange(Rows, {}), [](const Row& row) { row.Item->Close(); });
        std::ranges::for_each(buildings, [this](const BuildingId& building) { AddRow(building); });
    }
    for (const Row& row : Rows)
    {
        row.State->SetText(DescribeState(row.Building));
    }
}

void SubBuildingListUI::AddRow(const BuildingId& building)
{
    const auto make = [](std::string_view look, UI::IGUIElement& parent,
                         UI::GUIElementType type = UI::GUIElementType::Text) -> UI::ElementRef<>
    { return MakeWidget(UILoader::Instance().GetTemplate(look), parent, type); };
    const UI::ElementRef<> item = make("T_BuildingListItem", *Area, UI::GUIElementType::Window);
    item->SetCanHover(false); // nobody drags it
    // This row is not in Rows yet, so the size is its index: the third row stands two heights
    // down, and its button gets 390254.
    item->SetPosition({0, item->GetLocalRect().GetHeight() * float(Rows.size())});
    const ConsortiaConfig& rules = ConsortiaConfig::Instance();
    // A kind without a record still gets its row, but no icon.
    if (const BuildingKindRecord* kind = rules.FindBuildingKind(building.Kind))
    {
        ShowIcon(UI::GUIManager::Instance().AddText(UI::GUIRect::FromEdges(10, 13, 47, 50), &*item), kind->Texture,
                 kind->Icon);
    }
    const UI::ElementRef<> name = make("T_BuildingListName", *item);
    name->SetText(rules.GetBuildingName(building.Kind));
    name->SetTextFormat(name->GetTextFormat() | UI::TextCutAtEdge);
    name->SetCanHover(true); // it tells what is cut off
    const UI::ElementRef<> button = make("T_BuildingListBtn", *item, UI::GUIElementType::Button);
    button->SetID(FirstButton + int32_t(Rows.size()));
    button->SetTextFormat(UI::TextCentre | UI::TextMiddle);
    Rows.push_back({building, item, make("T_BuildingListState", *item)});
}

bool SubBuildingListUI::OnClick(int32_t id)
{
    // An id below FirstButton gives a negative number, which size_t turns into a huge one, so
    // 390251 fails the same test as an id past the last row.
    const auto row = size_t(id - FirstButton);
    if (row >= Rows.size())
    {
        return false;
    }
    Hide();
    BuildingWindowRegistry::Instance().OpenFor(Rows[row].Building);
    return true;
}
