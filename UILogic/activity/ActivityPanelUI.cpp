/*
 * Shows the list of activities, with the details of the chosen one below the same window's
 * control. A request goes to the manager first, and its answer opens the panel if somebody is
 * still waiting for it. Each refresh builds the rows anew from the manager's order and then fills
 * the details from the active row. The details, the reward cells and the walk to the giver all
 * depend on Chosen, which therefore has to be set before any of them is used.
 */
#include "UILogic/activity/ActivityPanelUI.h"

#include "core/message/LongestAnswer.h"
#include "core/script/LuaSystem.h"
#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIRichText.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/thing/ThingInfo.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/map/MapManager.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/tooltip/ShowIcon.h"
#include "UILogic/window/ListRow.h"

namespace
{
constexpr int32_t WindowId = 363000, StarHeader = 363001, TimeHeader = 363002, LevelHeader = 363004,
                  CountHeader = 363005, Giver = 363006, Difficulty = 363007, FirstReward = 363010, RewardCount = 8,
                  SoonBox = 363020, ListId = 363030, CloseButton = 363031, UnusedPanel = 363040;

const UITemplate& GetLook(const std::string& name)
{
    return UILoader::Instance().GetTemplate(name);
}

// Each star is made from its plain template, which settles its place, and then gets the picture of
// either look. With 3 lit, stars 1 to 3 take the templates whose names end in "_", while 4 and 5
// keep the plain ones. A value above 5 lights all five.
void AddStars(UI::IGUIElement& row, uint8_t lit)
{
    for (int32_t star = 1; star <= 5; ++star)
    {
        const std::string look = Format("T_ActivityStar%d", star);
        const UI::ElementRef<> widget = MakeWidget(GetLook(look), row);
        const UITemplate& picture = GetLook(star <= lit ? look + "_" : look);
        ShowIcon(*widget, picture.Texture, picture.GetSource());
    }
}

// Hours stand without a leading zero and minutes with one: 9:05-21:30.
std::u16string DescribeTime(const ActivityRecord& activity)
{
    const TimeOfDay &begin = activity.BeginTime, &end = activity.EndTime;
    return activity.IsWholeDay() ? GetMessageText("ActivityPanel_WholeDay")
                                 : Format(u"%u:%02u-%u:%02u", begin.Hour, begin.Minute, end.Hour, end.Minute);
}

// A total of 0 means that there is no limit: the bare count is shown then, or words while it is
// still 0. Otherwise 3 of 5 reads "3/5", and 5 of 5 gets the green in front. That colour code
// follows the one of the row, so that it holds for the count.
std::u16string DescribeCount(const ActivityRecord& activity, uint32_t count)
{
    if (activity.Total == 0)
    {
        return count == 0 ? GetMessageText("ActivityPanel_NoLimit") : Format(u"%u", count);
    }
    return (count == activity.Total ? u"|cff00ff00" : u"") + Format(u"%u/%u", count, activity.Total);
}
}

void ActivityPanelUI::SetUp()
{
    Open("ActivityPanelUI.xml", WindowId);
    PlaceInMiddle();
    SetCloseButtons({CloseButton});
    constexpr int32_t rowHeight = 24;
    Rows = FindList(ListId, rowHeight);
    UI::ElementRef<>(GetWindow()->FindChildByID(UnusedPanel))->SetVisible(false);
    Find(Giver)->SetCanHover(true); // a click leads there
    OnlySoon = Find<UI::GUICheckBox>(SoonBox);
    // The description is made here rather than in the layout, with the rectangle, font, colour and
    // format of a template, as a child of the window.
    const UITemplate& look = GetLook("T_ActivityRichText");
    UI::GUIRichText& text = UI::GUIManager::Instance().AddRichText(look.Rectangle, GetWindow().Get());
    text.Init("", look.Font, look.FontColor);
    text.SetTextFormat(look.TextFormat);
    Description = text;
    Cells.Add(FindAll(FirstReward, RewardCount));
    // Scripts know the panel by two names, and both do the same.
    for (const char* function : {"UIShow.ShowActivityUI", "Activity.ShowActivityPanel"})
    {
        LuaSystem::Instance().Bind(function, [] { Instance().Toggle(); });
    }
    ActivitiesManager::Instance().AddListener(this);
    MapManager::Instance().AddListener(this);
}

// Hiding is immediate, but showing is only asked for: the timer marks that somebody waits, and
// OnActivitiesReady() opens the panel. An answer that comes after the time is up merely refreshes
// the rows, so the panel does not jump up long after the click.
void ActivityPanelUI::Toggle()
{
    if (IsShown())
    {
        Hide();
        return;
    }
    Wait.Start(LongestAnswer);
    ActivitiesManager::Instance().RequestActivities();
}

void ActivityPanelUI::OnActivitiesReady()
{
    // Of its own accord it comes only with something to say.
    const bool isEmpty = ActivitiesManager::Instance().GetActivities().empty() && !WasFilled;
    // This has to follow the test above, which asks whether a list has come before. An empty first
    // list keeps the panel closed but counts as the first one, so a later request opens it even if
    // there is still nothing in it.
    WasFilled = true;
    if (!Wait.IsTimeUp() && !isEmpty)
    {
        Show();
    }
    Wait.Stop();
    RefreshLater();
}

// The panel opens by itself once, on the first map of a line.
void ActivityPanelUI::OnMapEntered()
{
    // The flag is cleared as it is read, so the maps after this one leave the panel alone until a
    // change of line sets it again.
    if (std::exchange(IsDue, false))
    {
        Toggle();
    }
}

// Clearing the list loses the active row but not Chosen, by which the row is found again after a
// new order or filter.
void ActivityPanelUI::Refresh()
{
    constexpr uint8_t soon = 2;
    Rows->ClearItem();
    for (const uint32_t activity : ActivitiesManager::Instance().GetActivities())
    {
        if (!OnlySoon->IsChecked() || ActivityTable::Instance().Find(activity)->IsOpen(soon))
        {
            AddActivity(activity);
        }
    }
    // If the chosen activity is now in row 3, row 3 becomes active. If it is not in the list and
    // the search gives a negative row, the first row is taken, or -1 when the list is empty.
    const int32_t row = Rows->FindRow(int32_t(Chosen));
    Rows->ActiveList(std::max(row, Rows->GetListCount() == 0 ? -1 : 0));
    ShowDetails();
}

void ActivityPanelUI::AddActivity(uint32_t id)
{
    const ActivityRecord& activity = *ActivityTable::Instance().Find(id);
    // White while it is open and grey otherwise. The code is put before each text of the row,
    // since each goes to a widget of its own.
    const std::u16string colour = activity.IsOpen() ? u"|cffffffff" : u"|cff888888";
    const std::pair<const char*, std::u16string> texts[] = {
        {"T_ActivityTime", colour + DescribeTime(activity)},
        {"T_ActivityName", colour + activity.Title},
        {"T_ActivityLv", colour + Format(u"≥%u", activity.MinLevel)},
        {"T_ActivityCount", colour + DescribeCount(activity, ActivitiesManager::Instance().GetCount(id))}};
    const UITemplate& ground = GetLook("T_ActivityItem");
    // The row carries the activity as its id: ShowDetails() reads it from the active row, and
    // Refresh() looks for it.
    UI::GUIListItem& row = AddRow(*Rows, "", {}, int32_t(id));
    row.SetTexture(ground.Texture);
    row.SetTexturePos(ground.TexturePos);
    AddStars(row, activity.Star);
    for (const auto& [look, text] : texts)
    {
        const UI::ElementRef<> cell = MakeWidget(GetLook(look), row);
        cell->SetText(text);
    }
}

// Takes the choice over from the list. Without an active row a negative id becomes 0 instead of a
// huge unsigned number, and where the table has no record for the choice, the texts are emptied.
void ActivityPanelUI::ShowDetails()
{
    Chosen = uint32_t(std::max(Rows->GetActiveId(), 0));
    const ActivityRecord* activity = ActivityTable::Instance().Find(Chosen);
    Find(Giver)->SetText(activity ? u"|cff8fd0f5" + activity->ShowGiver : u"");
    Find(Difficulty)->SetText(activity ? activity->Hard : u"");
    Description->SetText(activity ? activity->Description : u"");
    Cells.RefreshAll();
}

CellView ActivityPanelUI::GetCell(int32_t id) const
{
    const ActivityRecord* activity = ActivityTable::Instance().Find(Chosen);
    // The reward widgets have consecutive ids, so 363012 shows the third reward, Reward[2].
    return ShowThing(activity ? ThingInfo::Instance().Find(activity->Reward[size_t(id - FirstReward)]) : nullptr);
}

void ActivityPanelUI::WalkToGiver()
{
    if (const ActivityRecord* activity = ActivityTable::Instance().Find(Chosen))
    {
        ObjectWalk::Instance().LeadTo(activity->GiverPos, int32_t(activity->GiverMap));
    }
}

// The headers of the columns choose the order. The manager sorts its own list, so the rows follow
// only with the next refresh.
bool ActivityPanelUI::OnClick(int32_t id)
{
    using Order = ActivitiesManager::Order;
    constexpr std::pair<int32_t, Order> headers[] = {{StarHeader, Order::Star},
                                                     {TimeHeader, Order::Time},
                                                     {LevelHeader, Order::MinLevel},
                                                     {CountHeader, Order::Count}};
    const auto header = std::ranges::find(headers, id, &std::pair<int32_t, Order>::first);
    if (header == std::end(headers))
    {
        return false;
    }
    ActivitiesManager::Instance().SortBy(header->second);
    RefreshLater();
    return true;
}

// A tick in the box or a first click on a row goes on to the cells after its work is done, while a
// second click ends here. By then the first click has set Chosen, which the walk needs.
bool ActivityPanelUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    using enum UI::GUINotice;
    if (event.Is(Checked))
    {
        RefreshLater();
    }
    if (event.Is(RowClicked))
    {
        ShowDetails();
    }
    if (event.Is(RowClickedAgain) || event.Is(TextClicked))
    {
        WalkToGiver();
        return true;
    }
    return Cells.OnEvent(event);
}
