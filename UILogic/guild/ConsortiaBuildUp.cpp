/*
 * Shows what the guild is building and what waits its turn, and in a helper window the things from
 * the bag that shorten the time or serve the queue. The rows of the queue are numbered through:
 * construction slots first, then the waiting list, and GetBuilding turns such a number into a
 * building. Rows are drawn afresh in Refresh, which SlowTick asks for as the server's time moves
 * on. Using a thing or cancelling an order goes to the BuildingManager.
 */
#include "UILogic/guild/ConsortiaBuildUp.h"

#include "core/message/AskPlayer.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/GuildThings.h"
#include "platform/Text.h"
#include "UILogic/tooltip/ShowIcon.h"

namespace
{
// Each id named First begins a run with one id for each row, so the parts of a row are found by
// adding its number.
constexpr int32_t WindowId = 392599, SpeedButton = 392600, QueueButton = 392601, ClosedNote = 392602,
                  FirstCancel = 392605, FirstIcon = 392609, FirstName = 392613, FirstTime = 392617, FirstLevel = 392690;
constexpr int32_t HelpWindow = 392520, NothingNote = 392521, FirstCell = 392550, FirstRow = 392580;

const std::vector<int32_t>& GetItems(BuildingHelpUI::Use use)
{
    const ConsortiaConfig& rules = ConsortiaConfig::Instance();
    return use == BuildingHelpUI::Use::Speed ? rules.GetSpeedItems() : rules.GetQueueItems();
}

// How much of the time it saves: a part of it, or seconds.
std::u16string DescribeValue(const Thing& thing)
{
    const Item* item = thing.AsItem();
    const double value = item ? double(ToFloat(item->GetAttributes().SpecialValue)) : 0;
    // A value below 1 is the part of the time that remains: 0.8 is shown as 20%. From 1 on it is a
    // number of seconds, so 3600 is shown as it is. A thing that is no item counts as 0 and gives
    // 100%.
    return value < 1 ? Format(u"%.0f%%", (1 - value) * 100) : Format(u"%d", int64_t(value));
}
}

void BuildingHelpUI::SetUp()
{
    constexpr std::string_view layout = "ConsortiaItemListUI.xml";
    Open(layout, HelpWindow);
    OpenBeside(layout, FirstCell);
    for (int32_t i = 0; i < int32_t(Rows.size()); ++i)
    {
        // Row and cell lie apart in the layout and belong together only by their number.
        const UI::ElementRef<> row = Find(FirstRow + i), cell = Find(FirstCell + i);
        Rows[size_t(i)] = {cell->GetChild(0), row->FindChild("ItemText"),
                           UI::As<UI::GUIEditBase>(row->FindChild("NumEdit")), ThingPlace()};
    }
    ThingContainers::Instance().AddListener(this);
}

void BuildingHelpUI::OpenFor(Use use)
{
    For = use;
    RefreshLater();
    Show();
}

void BuildingHelpUI::Refresh()
{
    // The lambda moves this position on, so one pass through the bag fills the rows in its order.
    // Two stacks of the same item take two rows, and stacks beyond the last row are not shown.
    auto row = Rows.begin();
    const std::vector<int32_t>& items = GetItems(For);
    ThingContainers::Instance()
        .Get(ContainerType::NormalBag)
        .ForEachThing(
            [&](const ThingPlace& place, const Thing& thing)
            {
                if (row != Rows.end() && std::ranges::find(items, int32_t(thing.GetId())) != items.end())
                {
                    ShowRow(*row++, place);
                }
            });
    // This has to be tested before the loop below moves the position to the end.
    FindOptional(NothingNote)->SetVisible(row == Rows.begin());
    for (; row != Rows.end(); ++row)
    {
        // The remaining rows get an empty place, which clears what they held before.
        ShowRow(*row, {});
    }
}

void BuildingHelpUI::ShowRow(Row& row, const ThingPlace& place) const
{
    const Thing* thing = FindThing(place);
    const uint64_t number = thing ? thing->GetNumber() : 0;
    row.Place = place;
    // The typed number goes back to 1 only when a different thing takes the row. A refresh with
    // the same thing leaves the player's input alone.
    if (std::exchange(row.Thing, number) != number)
    {
        row.Number->SetText(u"1");
    }
    for (const UI::ElementRef<>& part : {row.Icon, row.Text})
    {
        UI::ElementRef<>(part->GetParent())->SetVisible(thing); // the icon's cell, and the row with its buttons
    }
    if (thing)
    {
        const ThingAttribute& kind = thing->GetAttributes();
        ShowIcon(*row.Icon, kind.Texture, kind.Icon);
        // A single thing gets no number on its icon.
        row.Icon->SetText(thing->GetCount() > 1 ? Format(u"%u", thing->GetCount()) : u"");
        row.Text->SetText(ReplaceAll(kind.Description, u"{%value}", DescribeValue(*thing)));
    }
}

bool BuildingHelpUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    const UI::IGUIElement* parent = event.Is(UI::GUINotice::Clicked) ? event.Element->GetParent() : nullptr;
    // The buttons have names but no ids of their own here, so the parent's id gives the row:
    // FirstRow + 2 is row 2. Without a click or a parent, -1 becomes the largest size_t, and so
    // does an id just below FirstRow; one comparison then rejects them all.
    const auto row = size_t(parent ? parent->GetID() - FirstRow : -1);
    if (row < Rows.size())
    {
        Act(event.Element->GetName(), Rows[row]);
    }
    return row < Rows.size();
}

void BuildingHelpUI::Act(const std::string& button, const Row& row) const
{
    const Thing* thing = FindThing(row.Place);
    // The place may hold another thing since the last refresh, and the click was not meant for
    // that one.
    if (!thing || thing->GetNumber() != row.Thing)
    {
        return; // the list is about to show what is there
    }
    const uint32_t most = thing->GetCount();
    // Negative input counts as 0. Input above the stack's count is kept, since using may draw on
    // more than this stack.
    const auto typed = uint32_t(std::max(ToInt(WideToUtf8(row.Number->GetText())), 0));
    const auto set = [&](uint32_t number) { row.Number->SetText(Format(u"%u", number)); };
    BuildingManager& buildings = GetGuild().GetBuildingManager();
    // With 5 in the stack, the right button turns 4 into 5 and leaves 5 as it is, and 9 falls back
    // to 5. The left one stops at 0, where subtracting 1 would wrap round. Using 0 does nothing.
    if (button == "MostBtn")
    {
        set(most);
    }
    else if (button == "RightBtn")
    {
        set(std::min(typed + 1, most));
    }
    else if (button == "LeftBtn")
    {
        set(typed - (typed > 0));
    }
    else if (button == "UseItemBtn" && typed > 0)
    {
        // Other stacks help out.
        const uint32_t used = std::min(typed, GuildThings::Count(thing->GetId()));
        // With 8 typed, 5 in this stack and 4 in another, all 8 are used; with 12 typed, it is 9.
        For == Use::Speed ? buildings.UseSpeedItems(thing->GetId(), used)
                          : buildings.UseQueueItems(thing->GetId(), used);
        set(1);
    }
}

void ConsortiaBuildUp::SetUp()
{
    Open("ConsortiaBuildQueue.xml", WindowId);
    Help.SetUp();
    ConsortiaNoticeRegister::Instance().AddListener(this);
}

void ConsortiaBuildUp::SlowTick()
{
    const int64_t now = TimeTools::GetServerTime();
    // Ticks within the same second ask for nothing, which is enough for a countdown.
    if (std::exchange(Second, now) != now)
    {
        RefreshLater();
    }
}

BuildingId ConsortiaBuildUp::GetBuilding(size_t row) const
{
    const BuildingManager& buildings = GetGuild().GetBuildingManager();
    // For a construction slot this wraps round, but the test of the row comes first and it is not
    // used. The first row after the slots gives 0, the head of the waiting list; rows past its end
    // give an empty id.
    const size_t order = row - ConstructionSlotCount;
    return row < ConstructionSlotCount                 ? buildings.GetConstructionSlots()[row].Building
           : order < buildings.GetWaitingList().size() ? buildings.GetWaitingList()[order]
                                                       : BuildingId();
}

void ConsortiaBuildUp::Refresh()
{
    if (!GetGuild().HasConsortia())
    {
        return Hide();
    }
    for (size_t row = 0; row < RowCount; ++row)
    {
        ShowRow(row);
    }
    // The last slot alone decides about the note and the button: once it is open, there is nothing
    // more to unlock here.
    const bool isClosed = !GetGuild().GetBuildingManager().GetConstructionSlots().back().IsOpen;
    FindOptional(ClosedNote)->SetVisible(isClosed);
    Find(QueueButton)->SetEnable(isClosed);
}

void ConsortiaBuildUp::ShowRow(size_t row) const
{
    const ConsortiaConfig& rules = ConsortiaConfig::Instance();
    const BuildingManager& buildings = GetGuild().GetBuildingManager();
    const BuildingId building = GetBuilding(row);
    const uint32_t level = buildings.GetLevel(building);
    const BuildingLevelRecord* next = rules.FindBuildingLevel(building.Kind, level + 1);
    const BuildingKindRecord* kind = rules.FindBuildingKind(building.Kind);
    const bool isSite = row < ConstructionSlotCount, isBusy = building.Kind != BuildingKind::None;
    const auto find = [&](int32_t first) { return Find(first + int32_t(row)); };
    const UI::ElementRef<> name = find(FirstName), icon = find(FirstIcon);
    // An empty row is not hidden as a whole: its texts are cleared, and its icon and cancel button
    // are made invisible.
    name->SetText(isBusy && next ? rules.GetTexts().GetLevelText(next->Instruction) : u"");
    find(FirstLevel)->SetText(isBusy ? Format(u"%u->%u", level, level + 1) : u"");
    find(FirstCancel)->SetVisible(isBusy);
    icon->SetVisible(isBusy && kind);
    if (isBusy && kind)
    {
        ShowIcon(*icon, kind->Texture, kind->Icon);
    }
    std::u16string time;
    if (isSite && isBusy)
    {
        // Signed, because the server's time can pass the ready time before new data comes: 100 -
        // 103 is -3 and is shown as 0. Waiting orders have no time yet and keep the text empty.
        const int64_t left = int64_t(buildings.GetConstructionSlots()[row].ReadyTime) - TimeTools::GetServerTime();
        time = TimeTools::FormatDuration(std::max<int64_t>(left, 0));
    }
    find(FirstTime)->SetText(time);
    UI::IGUIElement* place = name->GetParent();
    // Hiding the parent would otherwise hide the whole window with its other rows.
    if (isSite && place != GetWindow().Get()) // the layout may have no frame around it
    {
        place->SetVisible(buildings.GetConstructionSlots()[row].IsOpen);
    }
}

// It keeps what it is about: another order may stand there when he answers, even of the same building.
void ConsortiaBuildUp::AskToCancel(const BuildingId& building) const
{
    if (building.Kind != BuildingKind::None)
    {
        BuildingManager& buildings = GetGuild().GetBuildingManager();
        // The building is copied, since the answer comes after this call has ended, while the
        // manager is held by reference and has to outlive the question. The level tells two orders
        // for one building apart: asked at level 3 and answered at level 4, the first order is
        // done, and the next one is left alone.
        AskPlayer(
            FillText("CancelBuildConfirm", {{u"{%name}", ConsortiaConfig::Instance().GetBuildingName(building.Kind)}}),
            [&buildings, building, level = buildings.GetLevel(building)]
            {
                if (buildings.GetLevel(building) == level)
                {
                    buildings.CancelOrder(building);
                }
            });
    }
}

bool ConsortiaBuildUp::OnClick(int32_t id)
{
    if (id == SpeedButton || id == QueueButton)
    {
        Help.OpenFor(id == SpeedButton ? BuildingHelpUI::Use::Speed : BuildingHelpUI::Use::Queue);
        return true;
    }
    // An id below FirstCancel wraps round and fails the comparison. The row is turned into a
    // building now, before the question, as rows move up when an order ends.
    const auto row = size_t(id - FirstCancel);
    if (row < RowCount)
    {
        AskToCancel(GetBuilding(row));
    }
    // A cancel button counts as handled even if its row has become empty.
    return row < RowCount;
}
