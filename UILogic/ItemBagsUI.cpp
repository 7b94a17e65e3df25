/*
 * Shows the player's bags as one grid of 20 cells that the tabs page through. GetPlace() turns a
 * cell into a container and slot, and drawing, dragging and clicking all go through it. Containers
 * and balances report changes to this window, which then refreshes the cells or texts concerned. A
 * click on a thing is first offered to the listening windows, and the bag acts on it itself only
 * if none of them takes it.
 */
#include "UILogic/ItemBagsUI.h"

#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/thing/UseItemManager.h"
#include "UILogic/cell/ContainerCommands.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/MoneyTexts.h"

#include <algorithm>
#include <ranges>

namespace
{
constexpr int32_t TabBar = 110060, FirstCell = 110100, CellsOnPage = 20, QuestPage = 3;
constexpr int32_t TidyButton = 110033, SplitButton = 110034;
constexpr int32_t MoneyGold = 110530, BindMoneyGold = 110533; // silver and copper follow

// What the player reads over a widget.
constexpr std::pair<int32_t, const char*> Hints[] = {
    {TidyButton, "Bag_TrimThings"}, {SplitButton, "Bag_SplitThings"}, {110538, "Bag_Money"},
    {110539, "Bag_BindMoney"},      {110540, "Bag_Crystal"},          {110541, "Bag_BindCrystal"},
};
}

void ItemBagsUI::SetUp()
{
    Open("Bag.xml", "ItemBags");
    PlaceInPicture();
    LuaSystem::Instance().Bind("UIShow.ShowBagUI", [] { Instance().Toggle(); });
    Pages = Find<UI::GUITabBar>(TabBar);
    Split = Find<UI::GUICheckBox>(SplitButton);
    for (int32_t i = 0; i < CellsOnPage; ++i)
    {
        Cells.Add(Find(FirstCell + i));
    }
    AddContainerCommands(HandKind::NormalBag);
    AddContainerCommands(HandKind::QuestBag);
    AddEquipCommands();
    HandShow::Instance().AddListener(this);
    ThingContainers::Instance().AddListener(this);
    BagManage::Instance().AddListener(this);
    CurrencyManager::Instance().AddListener(this);
    // Fills the four balances now, without waiting for one of them to change.
    for (Currency currency : {Currency::Money, Currency::BindMoney, Currency::Crystal, Currency::BindCrystal})
    {
        OnBalanceChanged(currency);
    }
}

// Depends on the current tab, so a cell means another slot once the tab changes. Cell 110105 is
// slot 45 of the normal bag on tab 2, and slot 5 of the quest bag on tab 3.
ThingPlace ItemBagsUI::GetPlace(int32_t cell) const
{
    const int32_t page = Pages->GetCurrentTab(), slot = cell - FirstCell;
    return page == QuestPage ? ThingPlace{ContainerType::QuestBag, slot}
                             : ThingPlace{ContainerType::NormalBag, page * CellsOnPage + slot};
}

UI::ElementRef<> ItemBagsUI::FindCell(const ThingPlace& place) const
{
    // Only one cell can show a given slot, whatever the page; the way back through GetPlace()
    // tells whether the current page does. Slot 45 leads to cell 110105, which matches on tab 2
    // alone. Otherwise the result is empty.
    const int32_t cell = FirstCell + place.Slot % CellsOnPage;
    return GetPlace(cell) == place ? Cells.Find(cell) : UI::ElementRef<>();
}

CellView ItemBagsUI::GetCell(int32_t id) const
{
    const ThingPlace place = GetPlace(id);
    // Slots past the container's count are drawn as locked: with 30 slots, the second page is
    // closed from its eleventh cell on.
    const bool isClosed = place.Slot >= ThingContainers::Instance().Get(place.Container).GetSlotCount();
    return isClosed ? CellView{.IsClosed = true, .Tip = GetMessageText("Bag_Lock")} : ShowThing(FindThing(place));
}

float ItemBagsUI::GetCoolDown(int32_t id) const
{
    const Thing* thing = FindThing(GetPlace(id));
    return thing ? UseItemManager::GetCoolDownFraction(thing->GetId()) : 0;
}

HandSource ItemBagsUI::GetHandSource(int32_t id) const
{
    HandSource source = TakeThing(GetPlace(id));
    // The mark is read when the source is asked for; OnHandChanged() clears it once the hand is
    // empty.
    source.IsSplit = Split->IsChecked();
    return source;
}

HandTarget ItemBagsUI::GetHandTarget(int32_t id) const
{
    const ThingPlace place = GetPlace(id);
    // The cast needs HandKind and ContainerType to number the bags alike.
    return {HandKind(place.Container), place.Slot};
}

// Each split is asked for anew.
void ItemBagsUI::OnHandChanged()
{
    if (!HandShow::Instance().IsHolding())
    {
        Split->SetChecked(false);
    }
}

void ItemBagsUI::OnCellClick(int32_t id, bool rightButton)
{
    const ThingPlace place = GetPlace(id);
    if (rightButton)
    {
        // Comes before the check for a thing, so a right click on an empty cell ends splitting,
        // too.
        Split->SetChecked(false);
    }
    if (!FindThing(place))
    {
        return;
    }
    using enum IBagUIEvent::Action;
    const auto action = !rightButton                                 ? Click
                        : place.Container == ContainerType::QuestBag ? QuestRightClick
                                                                     : RightClick;
    if (OfferToWindows(place, action))
    {
        return;
    }
    // The cast to void gives both branches the same type and drops what RequestUse() returns.
    rightButton ? void(BagManage::Instance().RequestUse(place)) : BagManage::Instance().NotifyPicked(place);
}

bool ItemBagsUI::OfferToWindows(const ThingPlace& place, IBagUIEvent::Action action)
{
    // The windows are gathered first, since one of them may add or remove listeners while it
    // answers. Contains() is asked before each pointer is used, so one that has left in the
    // meantime is skipped. They are asked in the reverse of Notify()'s order, and the first that
    // takes the action ends the search.
    std::vector<IBagUIEvent*> windows;
    Listeners.Notify([&](IBagUIEvent& each) { windows.push_back(&each); });
    return std::ranges::any_of(windows | std::views::reverse, [&](IBagUIEvent* each)
                               { return Listeners.Contains(each) && each->OnBagSlotAction(place, action); });
}

bool ItemBagsUI::OnClick(int32_t id)
{
    if (id == TidyButton)
    {
        // Any cell of the page would do, as only its container counts: on tabs 0 to 2 that is the
        // whole normal bag.
        ThingContainers::Instance().RequestTidy(GetPlace(FirstCell).Container);
    }
    return id == TidyButton;
}

bool ItemBagsUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    // Each cell now stands for another slot. The event still goes on to the cells afterwards.
    if (event.Is(UI::GUINotice::TabChanged))
    {
        Cells.RefreshAll();
    }
    return Cells.OnEvent(event);
}

std::u16string ItemBagsUI::GetHint(const UI::IGUIElement& element) const
{
    const auto hint = std::ranges::find(Hints, element.GetID(), &std::pair<int32_t, const char*>::first);
    return hint == std::end(Hints) ? u"" : GetMessageText(hint->second);
}

void ItemBagsUI::OnSlotChanged(const ThingPlace& place)
{
    // A slot that is not on the current page needs nothing here, as a change of tab refreshes all
    // cells.
    if (const UI::ElementRef<> cell = FindCell(place))
    {
        Cells.Refresh(cell->GetID());
    }
}

void ItemBagsUI::OnBalanceChanged(Currency currency)
{
    const uint32_t balance = CurrencyManager::Instance().Get(currency);
    // Relies on the ids of silver and copper following that of gold: 110530, 110531 and 110532.
    const auto showCoins = [&](int32_t gold) { MoneyTexts{Find(gold), Find(gold + 1), Find(gold + 2)}.Show(balance); };
    switch (currency)
    {
    case Currency::Money: return showCoins(MoneyGold);
    case Currency::BindMoney: return showCoins(BindMoneyGold);
    case Currency::Crystal: return Find("CrystaText0")->SetText(Format(u"%u", balance));
    case Currency::BindCrystal: return Find("CrystalvolumeText0")->SetText(Format(u"%u", balance));
    default: return;
    }
}
