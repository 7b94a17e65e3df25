/*
 * Fills the window of one guild building from the configured levels and the state of the guild,
 * and lends its text helpers to other building windows. SetUp ties the object to a layout and a
 * kind, and OpenFor later picks which building of that kind is meant. Refresh does all the
 * drawing; opening the window and changes in the guild's data only ask for it. A click on the
 * build button goes to the BuildingManager and changes nothing here by itself.
 */
#include "UILogic/guild/BuildingWindow.h"

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/GuildThings.h"
#include "logic/thing/ThingAttributeManager.h"
#include "UILogic/guild/ConsortiaMainUI.h"
#include "UILogic/tooltip/ThingTooltip.h"

namespace
{
// From the window's id on.
constexpr int32_t LevelText = 3, TimeTexts = 4, BuildButton = 7, EmptyPart = 8, ListButton = 9, AboutText = 13;
}

std::u16string WriteThousands(uint32_t number)
{
    std::u16string text = Format(u"%u", number);
    // Going from the back keeps the places still to come valid: 1234567 gets a comma at 4, then at
    // 1, and becomes 1,234,567. The place is signed because numbers of one or two digits start
    // below zero.
    for (ptrdiff_t place = ptrdiff_t(text.size()) - 3; place > 0; place -= 3)
    {
        text.insert(size_t(place), 1, u',');
    }
    return text;
}

std::u16string DescribeBuilding(BuildingKind kind, uint8_t level)
{
    const ConsortiaConfig& rules = ConsortiaConfig::Instance();
    // Null when no further level is configured; then the text has the description alone and no
    // needs.
    const BuildingLevelRecord* next = rules.FindBuildingLevel(kind, level + 1u);
    std::u16string text = rules.DescribeBuilding(kind, level);
    const auto addNeed = [&](bool isMet, const std::u16string& need)
    { text += u"\n" + ((isMet ? TooltipColour::Met : TooltipColour::Lacking) + need); };
    if (next && next->Father.Kind != BuildingKind::None)
    {
        addNeed(GetGuild().GetBuildingManager().HasFather(*next),
                FillText("BuildingNeeds", {{u"{%name}", rules.GetBuildingName(next->Father.Kind)},
                                           {u"{%level}", Format(u"%u", next->FatherLevel)}}));
    }
    if (next && next->Item != ConsortiaRules::NoItem)
    {
        const std::u16string& thing = ThingAttributeManager::Instance().GetThingName(uint32_t(next->Item));
        addNeed(GuildThings::Has(next->Item), FillText("BuildingUses", {{u"{%name}", thing}}));
    }
    return text;
}

void ShowBuildTime(std::span<const UI::ElementRef<>> hoursMinutesSeconds, uint32_t seconds)
{
    // 3725 seconds give 1, 2 and 5. Hours are not carried into days, so 90000 seconds show 25. The
    // caller passes at least three texts, hours first.
    const uint32_t parts[] = {seconds / 3600, seconds / 60 % 60, seconds % 60};
    for (size_t i = 0; i < std::size(parts); ++i)
    {
        hoursMinutesSeconds[i]->SetText(Format(u"%u", parts[i]));
    }
}

void ShowCosts(std::span<const UI::ElementRef<>> texts, const ResourceSet& costs)
{
    // There must be a text for each resource in the costs, in the same order. A stock that just
    // equals the cost is enough and stays uncoloured.
    const ResourceSet& stock = GetGuild().GetResources();
    for (size_t i = 0; i < costs.size(); ++i)
    {
        texts[i]->SetText((stock[i] < costs[i] ? TooltipColour::Lacking : u"") + WriteThousands(costs[i]));
    }
}

void BuildingWindow::SetUp(const Layout& layout)
{
    Place = layout;
    Building = {layout.Kind};
    Open(layout.File, layout.Window);
    if (layout.Kind == BuildingKind::QuestBoard)
    {
        Load("ConQuestInfoUI.xml"); // what scripts may show beside it
    }
    // The ids of the common parts are counted from the window's own id, so a layout has to keep
    // these distances.
    FindOptional(layout.Window + EmptyPart)->SetVisible(false); // there is nothing to list or to do there
    ConsortiaNoticeRegister::Instance().AddListener(this);
}

void BuildingWindow::OpenFor(uint8_t index)
{
    Building.Index = index;
    RefreshLater();
    Show();
}

void BuildingWindow::Refresh()
{
    // The player may leave the guild while the window is open.
    if (!GetGuild().HasConsortia())
    {
        return Hide();
    }
    const ConsortiaConfig& rules = ConsortiaConfig::Instance();
    const BuildingManager& buildings = GetGuild().GetBuildingManager();
    const uint8_t level = buildings.GetLevel(Building), most = rules.GetMaxLevel(Building.Kind);
    // At the highest level there is no next record, and time and costs are shown as zeros.
    const BuildingLevelRecord* next = rules.FindBuildingLevel(Building.Kind, level + 1u);
    Find(Place.Window + LevelText)->SetText(Format(u"%u/%u", level, most));
    Find(Place.Window + AboutText)->SetText(DescribeBuilding(Building.Kind, level));
    ShowBuildTime(FindAll(Place.Window + TimeTexts, 3), next ? next->Seconds : 0);
    ShowCosts(FindAll(Place.FirstCost, 4), next ? next->Cost : ResourceSet());
    ShowStock(rules.FindBuildingLevel(Building.Kind, level));
    const bool canBegin = level != 0 || Building.Kind != BuildingKind::Hall; // which comes with the guild
    const UI::ElementRef<> button = Find(Place.Window + BuildButton);
    // Missing resources or needs do not disable the button; they are only coloured in the texts
    // above it.
    button->SetEnable(level < most && canBegin && !buildings.IsOrdered(Building));
    button->SetText(GetMessageText(level == 0 ? "BuildBuilding" : "UpgradeBuilding"));
}

// Without a storehouse there is nothing in it.
void BuildingWindow::ShowStock(const BuildingLevelRecord* level) const
{
    // Only the storehouse leaves its stock blank when its level has no record. Other windows show
    // what the guild owns in either case.
    const bool hasStock = level || Building.Kind != BuildingKind::Storage;
    for (size_t i = 0; i < Place.ResourceCount; ++i)
    {
        // Text and resource advance together: from FirstResource 2 with a count of 1, the single
        // text shows resource 2.
        const uint32_t stock = GetGuild().GetResources()[Place.FirstResource + i];
        Find(Place.FirstStock + int32_t(i))->SetText(hasStock ? WriteThousands(stock) : u"");
    }
    if (Place.Production)
    {
        // What it yields belongs to the current level, not to the next, and is blank without a
        // record.
        Find(Place.Production)->SetText(level ? WriteThousands(level->Production[Place.FirstResource]) : u"");
    }
}

bool BuildingWindow::OnClick(int32_t id)
{
    if (id == Place.Window + BuildButton)
    {
        GetGuild().GetBuildingManager().Advance(Building);
        return true;
    }
    // Other kinds leave this id unhandled and return false.
    if (id == Place.Window + ListButton && Building.Kind == BuildingKind::Hall)
    {
        ConsortiaMainUI::Instance().ShowAllBuildings();
        return true;
    }
    return false;
}
