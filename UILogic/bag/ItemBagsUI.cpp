/*
 * Shows the normal bag and the quest bag through one set of cells, where the current tab decides
 * which place a cell stands for. A click on a thing is first offered to the windows that have
 * registered as listeners, and only when none takes it does BagManage use the thing or report it
 * as picked. The split box adds its mark to what the hand takes and is cleared when the hand is
 * empty.
 */
#include "UILogic/bag/ItemBagsUI.h"

#include "core/script/LuaSystem.h"
#include "logic/bag/UseItemManager.h"
#include "logic/service/EnlargeThingContainerMgr.h"
#include "logic/trade/MallManager.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"
#include "UILogic/cell/ContainerCommands.h"

#include <algorithm>
#include <ranges>

namespace
{
// Pages 0 to 2 belong to the normal bag and so cover 60 slots; page 3 is the quest bag.
constexpr int32_t TabBar = 110060, FirstCell = 110100, CellsOnPage = 20, QuestPage = 3;
constexpr int32_t CloseButton = 110001, StallButton = 110032, TidyButton = 110033, SplitButton = 110034,
                  EnlargeButton = 110537, MallButton = 110536, ChargeButton = 110542;
constexpr int32_t MoneyGold = 110530, BindMoneyGold = 110533; // silver and copper follow
}

void ItemBagsUI::SetUp()
{
    Open("Bag.xml", "ItemBags");
    LuaSystem::Instance().Bind("UIShow.ShowBagUI", [] { Instance().Toggle(); });
    Pages = Find<UI::GUITabBar>(TabBar);
    Split = Find<UI::GUICheckBox>(SplitButton);
    AddCells(FirstCell, CellsOnPage);
    SetCloseButtons({CloseButton});
    SetHints({{TidyButton, "Bag_TrimThings"},
              {SplitButton, "Bag_SplitThings"},
              {EnlargeButton, "Bag_Extension"},
              {StallButton, "Bag_Stall"},
              {MallButton, "Bag_Mall"},
              {ChargeButton, "Bag_Charge"},
              {110538, "Bag_Money"},
              {110539, "Bag_BindMoney"},
              {110540, "Bag_Crystal"},
              {110541, "Bag_BindCrystal"}});
    AddContainerCommands(HandKind::NormalBag);
    AddContainerCommands(HandKind::QuestBag);
    AddEquipCommands();
    HandShow::Instance().AddListener(this);
    BagManage::Instance().AddListener(this);
    Balances.Add(Currency::Money, FindAll(MoneyGold, 3));
    Balances.Add(Currency::BindMoney, FindAll(BindMoneyGold, 3));
    Balances.Add(Currency::Crystal, {Find("CrystaText0")});
    Balances.Add(Currency::BindCrystal, {Find("CrystalvolumeText0")});
}

ThingPlace ItemBagsUI::GetPlace(int32_t cell) const
{
    // A negative tab counts as page 0. Cell 110105 is slot 5 of its page: on page 2 that is 2 * 20
    // + 5 = 45 in the normal bag, on page 3 it is slot 5 of the quest bag.
    const int32_t page = std::max(Pages->GetCurrentTab(), 0), slot = cell - FirstCell;
    return page == QuestPage ? ThingPlace{ContainerType::QuestBag, slot}
                             : ThingPlace{ContainerType::NormalBag, page * CellsOnPage + slot};
}

float ItemBagsUI::GetCoolDown(int32_t id) const
{
    const Thing* thing = FindThing(GetPlace(id));
    return thing ? UseItemManager::GetCoolDownFraction(thing->GetId()) : 0;
}

HandSource ItemBagsUI::GetHandSource(int32_t id) const
{
    HandSource source = ContainerWindow::GetHandSource(id);
    source.IsSplit = Split->IsChecked();
    return source;
}

// Each split is asked for anew.
void ItemBagsUI::OnHandChanged()
{
    if (!HandShow::Instance().IsHolding())
    {
        Split->SetChecked(false);
    }
}

void ItemBagsUI::AddListener(IBagUIEvent* listener)
{
    // A window that opens ends the pause left by one that has closed, so right clicks reach it at
    // once.
    WindowClosed = 0;
    Listeners.Add(listener);
}

void ItemBagsUI::RemoveListener(IBagUIEvent* listener)
{
    // Must come before Remove, as Contains would find nothing afterwards. Removing a listener that
    // isn't registered starts no pause.
    WindowClosed = Listeners.Contains(listener) ? Clock::Milliseconds() : WindowClosed;
    Listeners.Remove(listener);
}

// Others may close a window as he clicks: what he means to trade is neither put on then, nor sold to a shop.
void ItemBagsUI::OnCellClick(int32_t id, bool rightButton)
{
    const ThingPlace place = GetPlace(id);
    if (rightButton)
    {
        Split->SetChecked(false);
    }
    // With a DoubleClickTime of 500, a window closed at 10000 holds right clicks back until 10500.
    // Left clicks have no such pause, and an empty cell ignores both.
    if (!FindThing(place) || (rightButton && Clock::Milliseconds() - WindowClosed < DoubleClickTime))
    {
        return;
    }
    using enum IBagUIEvent::Action;
    // Only a right click tells the two bags apart; a left click is the same action in both.
    const auto action = !rightButton                                 ? Click
                        : place.Container == ContainerType::QuestBag ? QuestRightClick
                                                                     : RightClick;
    if (OfferToWindows(place, action))
    {
        return;
    }
    // The cast drops the result of RequestUse, since both branches must be void.
    rightButton ? void(BagManage::Instance().RequestUse(place)) : BagManage::Instance().NotifyPicked(place);
}

bool ItemBagsUI::OfferToWindows(const ThingPlace& place, IBagUIEvent::Action action)
{
    // Works on a copy, because a window may add or remove listeners while it handles the action.
    // Contains then leaves out those that have gone meanwhile. The search runs from the back of
    // the list and ends with the first window that takes the action.
    std::vector<IBagUIEvent*> windows;
    Listeners.Notify([&](IBagUIEvent& each) { windows.push_back(&each); });
    return std::ranges::any_of(windows | std::views::reverse, [&](IBagUIEvent* each)
                               { return Listeners.Contains(each) && each->OnBagSlotAction(place, action); });
}

bool ItemBagsUI::OnClick(int32_t id)
{
    switch (id)
    {
    case StallButton: LuaSystem::Instance().Call("UIShow.ShowStallUI"); return true;
    // The first cell stands for the page shown, so on the quest page the quest bag is tidied and
    // on the others the normal bag.
    case TidyButton: ThingContainers::Instance().RequestTidy(GetPlace(FirstCell).Container); return true;
    case EnlargeButton: EnlargeThingContainerMgr::Instance().Open(int32_t(EnlargeWork::Bag)); return true;
    case MallButton: MallManager::Instance().Toggle(); return true;
    case ChargeButton: LuaSystem::Instance().Call("UIShow.ShowChargeUI"); return true;
    default: return false;
    }
}

bool ItemBagsUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TabChanged))
    {
        // The cells keep their ids while their places change with the page, so all of them must be
        // drawn anew.
        Cells.RefreshAll();
    }
    return Cells.OnEvent(event);
}
