/*
 * Runs the windows that send a pet to work or training, and the list of the pets that are busy.
 * PetActivityWindow holds the common behaviour, and its two subclasses supply the kind, the
 * helping item type and the widget ids. The player offers a thing from the bag, Start sends it
 * with the pet to PetActivityManager, and from then on the window reads the running activity from
 * there. Refresh asks for itself again, so the times count down and changes appear without an
 * event. The list opens the fitting window for a row.
 */
#include "UILogic/pet/PetActivityWindows.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/pet/PetSysManager.h"
#include "logic/thing/ThingAttributeManager.h"
#include "UILogic/cell/ContainerCommands.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/window/RoleIndividualUI.h"

void PetActivityWindow::Open(std::string_view file, const Layout& layout)
{
    // Kept first, because Refresh, GetCell and OnClick find their widgets through these ids.
    Ids = layout;
    LayoutWindow::Open(file, layout.Window);
    Cells.Add(Find(layout.Cell));
    // A thing dropped on the slot is offered; taking it off clears the choice. Neither asks for a
    // refresh, as Refresh repeats itself while the window is open.
    AddSlotCommands(
        Hand, [this](const ThingPlace& place, int32_t) { Offer(place); }, [this](int32_t) { Item = 0; });
}

const PetActivity* PetActivityWindow::FindActivity() const
{
    const PetActivity* activity = PetActivityManager::Instance().FindActivity(Pet);
    // A pet that is busy with another kind of activity counts as idle for this window.
    return activity && activity->Kind == Kind ? activity : nullptr;
}

void PetActivityWindow::OpenFor(uint32_t pet)
{
    const PetActivity* activity = PetActivityManager::Instance().FindActivity(pet);
    // A running activity is tested first, so that a busy pet can still be looked at; CanStart is
    // asked just when there is none of this kind.
    if ((activity && activity->Kind == Kind) || PetActivityManager::Instance().CanStart(Kind, pet))
    {
        Pet = pet;
        Item = 0;
        RefreshLater();
        Show();
    }
}

void PetActivityWindow::Follow(uint32_t pet)
{
    if (IsShown() && pet != Pet)
    {
        // Hidden before the change, so that the window stays closed if the new pet can neither
        // start nor show this activity.
        Hide();
        OpenFor(pet);
    }
}

void PetActivityWindow::OnHidden()
{
    ItemBagsUI::Instance().RemoveListener(this);
}

// The time runs: it is written anew in each tick.
void PetActivityWindow::Refresh()
{
    // Returning here also ends the repetition, since the RefreshLater at the end is not reached.
    if (!PetSysManager::Instance().FindPet(Pet))
    {
        return Hide();
    }
    const PetActivity* activity = FindActivity();
    // Cleared while the activity runs, so that the cell is empty again once it ends and the old
    // thing is not offered a second time.
    Item = activity ? 0 : Item; // it has been used up
    Find(Ids.Texts[0])->SetText(TimeTools::FormatDuration(activity ? activity->GetSecondsLeft() : 0));
    Find(Ids.Texts[1])->SetText(Format(u"%u", activity ? activity->GetCurrentAward() : 0));
    Find(Ids.Texts[2])->SetText(Format(u"%u", activity ? activity->GetTotalAward() : 0));
    Find(Ids.Start)->SetVisible(!activity);
    Find(Ids.Stop)->SetVisible(activity);
    Cells.RefreshAll();
    RefreshLater();
}

CellView PetActivityWindow::GetCell(int32_t) const
{
    const PetActivity* activity = FindActivity();
    // While the activity runs, the cell shows the thing it was started with, otherwise the one on
    // offer, or a hint if there is none.
    const ThingAttribute* thing =
        ThingAttributeManager::Instance().FindThingAttribute(activity ? activity->Item : Item);
    return thing ? CellView{.Icon = thing->Texture, .IconRect = thing->Icon, .Tip = thing->Name}
                 : CellView{.Tip = GetMessageText("PetSys_ActivityItemTip")};
}

void PetActivityWindow::OnCellClick(int32_t, bool rightButton)
{
    Item = rightButton ? 0 : Item;
}

bool PetActivityWindow::Offer(const ThingPlace& place)
{
    const Thing* thing = FindThing(place);
    // The member Item hides the class of that name here, hence the leading colons.
    const ::Item* item = thing ? thing->AsItem() : nullptr;
    const bool helps = item && item->GetItemType() == Helper;
    // During an activity a helping thing is still recognised, and true returned, but the choice is
    // left as it is.
    if (helps && !FindActivity())
    {
        Item = item->GetId();
    }
    return helps;
}

bool PetActivityWindow::OnBagSlotAction(const ThingPlace& place, Action action)
{
    return action == Action::RightClick && Offer(place);
}

bool PetActivityWindow::OnClick(int32_t id)
{
    PetActivityManager& activities = PetActivityManager::Instance();
    if (id == Ids.Start)
    {
        // Item may be 0, as a pet can be sent without help.
        activities.RequestStart(Kind, Pet, Item);
    }
    else if (id == Ids.Stop)
    {
        activities.AskStop(Pet);
    }
    return id == Ids.Start || id == Ids.Stop;
}

PetWorkUI::PetWorkUI() : PetActivityWindow(PetActivityKind::Work, HandKind::PetWork, ItemType::PetWorkFood) {}

void PetWorkUI::SetUp()
{
    Open("PetWorkUI.xml",
         {.Window = "PetWorkUI", .Cell = 412001, .Texts = {412002, 412003, 412004}, .Start = 412005, .Stop = 412006});
}

PetDrillUI::PetDrillUI() : PetActivityWindow(PetActivityKind::Training, HandKind::PetDrill, ItemType::PetDrillToy) {}

void PetDrillUI::SetUp()
{
    Open("PetDrillUI.xml", {.Window = "PetDrillMainWnd",
                            .Cell = 411001,
                            .Texts = {"LeavingsTime", "CurrentExp", "AnticipatedExp"},
                            .Start = 411002,
                            .Stop = 411003});
}

namespace
{
constexpr int32_t FirstName = 413100, FirstFrame = 413110, FirstActivity = 413120, FirstTime = 413130,
                  FirstButton = 413140;
constexpr size_t RowCount = 5;
}

void PetExamineJobUI::SetUp()
{
    Open("PetExamineJobUI.xml", "PetExamineJobUI");
    Cells.Add(FindAll(FirstFrame, int32_t(RowCount)));
}

void PetExamineJobUI::Refresh()
{
    const std::map<uint32_t, PetActivity>& activities = PetActivityManager::Instance().GetActivities();
    // Rounded up, and at least one page so that the clamp below cannot wrap: 11 activities give
    // (11 + 4) / 5 = 3 pages, none give 1.
    const size_t pages = std::max<size_t>((activities.size() + RowCount - 1) / RowCount, 1);
    // Activities may have ended since the last refresh, and the forward button counts on without a
    // limit, so the page is brought back into range before it is used.
    Page = std::min(Page, pages - 1);
    Rows.clear();
    // The map is ordered by pet id, so the rows are too; page 2 of 11 activities starts at the
    // eleventh and fills one row.
    auto activity = std::next(activities.begin(), ptrdiff_t(std::min(Page * RowCount, activities.size())));
    for (int32_t row = 0; row < int32_t(RowCount); ++row)
    {
        const bool isThere = activity != activities.end();
        ShowRow(row, isThere ? activity->first : 0, isThere ? &activity->second : nullptr);
        if (isThere)
        {
            // Rows gets an entry for each filled row and no others, so a row index below its size
            // stands for a pet on display.
            Rows.push_back(activity++->first);
        }
    }
    Find("PetNumInfo")
        ->SetText(
            Format(u"%u/%u", uint32_t(activities.size()), uint32_t(PetSysManager::Instance().GetPetList().size())));
    Find("PageNumInfo")->SetText(Format(u"%u/%u", uint32_t(Page + 1), uint32_t(pages)));
    Cells.RefreshAll();
    RefreshLater(); // the times run
}

CellView PetExamineJobUI::GetCell(int32_t id) const
{
    const auto row = size_t(id - FirstFrame);
    const PetData* pet = row < Rows.size() ? PetSysManager::Instance().FindPet(Rows[row]) : nullptr;
    return pet ? CellView{.Icon = RoleIndividualUI::GetPetTexture(pet->Kind, pet->Level),
                          .IconRect = UI::GUIRect::FromEdges(0, 0, 64, 64)}
               : CellView();
}

void PetExamineJobUI::ShowRow(int32_t row, uint32_t id, const PetActivity* activity) const
{
    const PetData* pet = PetSysManager::Instance().FindPet(id);
    const char* key = !activity                                     ? ""
                      : activity->Kind == PetActivityKind::Work     ? "PetSys_Workind"
                      : activity->Kind == PetActivityKind::Training ? "PetSys_Practiceind"
                                                                    : "PetSys_Questind";
    // The pet and its activity come from different managers, so either may be missing; its texts
    // are then emptied, which also clears unused rows.
    Find(FirstName + row)->SetText(pet ? pet->Name : u"");
    Find(FirstActivity + row)->SetText(activity ? GetMessageText(key) : u"");
    Find(FirstTime + row)->SetText(activity ? TimeTools::FormatDurationClock(activity->GetSecondsLeft()) : u"");
    // There is no window for quests, and OnClick would treat anything but work as training, so the
    // button is disabled for them.
    Find(FirstButton + row)->SetEnable(activity && activity->Kind != PetActivityKind::Quest);
}

bool PetExamineJobUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    const bool isBack = event.Element == Find("PageUpBtn").Get(), isForth = event.Element == Find("PageDwonBtn").Get();
    if (!event.Is(UI::GUINotice::Clicked) || (!isBack && !isForth))
    {
        return false;
    }
    Page += isForth ? 1 : 0; // as far as there is one
    // Page is unsigned and must not go below 0. The new page appears with the next repeated
    // Refresh.
    Page -= isBack && Page > 0 ? 1 : 0;
    return true;
}

bool PetExamineJobUI::OnClick(int32_t id)
{
    // An id below FirstButton wraps to a huge number and fails the test against Rows, so foreign
    // buttons fall through with false.
    const auto row = size_t(id - FirstButton);
    // Looked up again, because the activity may have ended since the row was drawn.
    const PetActivity* activity = row < Rows.size() ? PetActivityManager::Instance().FindActivity(Rows[row]) : nullptr;
    if (activity)
    {
        activity->Kind == PetActivityKind::Work ? PetWorkUI::Instance().OpenFor(Rows[row])
                                                : PetDrillUI::Instance().OpenFor(Rows[row]);
    }
    return activity;
}
