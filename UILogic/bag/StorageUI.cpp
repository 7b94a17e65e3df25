/*
 * Shows one page of a storage at a time and turns drops, right clicks and the money buttons into
 * requests. GetPlace makes a container and slot out of the current tab and a cell's id, and
 * drawing, tidying and right clicks go by its answer. The manager shows and hides the window
 * through OnStorageOpened, and in between the window also hears the clicks in the bag. When it is
 * hidden, it closes the storage at the manager.
 */
#include "UILogic/bag/StorageUI.h"

#include "logic/bag/BagManage.h"
#include "logic/service/EnlargeThingContainerMgr.h"
#include "UILogic/cell/ContainerCommands.h"
#include "UILogic/window/ItemCounterUI.h"

namespace
{
constexpr int32_t FirstCell = 111100, CellCount = 80, StoredGold = 111530; // silver and copper follow
constexpr int32_t TidyButton = 111001, DepositButton = 111002, DrawButton = 111003, CloseButton = 111004,
                  EnlargeButton = 111005;

void Transfer(const ThingPlace& from, const ThingPlace& to)
{
    ShowRefusal(StorageManager::Instance().RequestTransfer(from, to), from.Container);
}

// All that he has here, as far as there is room for it on the other side.
void AskForMoney(Currency from, Currency to, bool (StorageManager::*move)(uint32_t))
{
    const CurrencyManager& money = CurrencyManager::Instance();
    // The smaller number is the limit: with 500 to give and room for 300, the counter opens with
    // 300. The lambda keeps its own copy of the member pointer, as the answer comes after this
    // function has ended.
    ItemCounterUI::Instance().Open(std::min(money.Get(from), money.GetRoom(to)),
                                   [=](uint32_t amount) { (StorageManager::Instance().*move)(amount); });
}
}

void StorageUI::SetUp()
{
    Open("StorageUI.xml", "StorageWin");
    Pages = Find<UI::GUITabBar>("StorageTabs");
    AddCells(FirstCell, CellCount);
    SetCloseButtons({CloseButton});
    SetHints({{TidyButton, "Bag_TrimThings"},
              {DepositButton, "Storage_Deposit"},
              {DrawButton, "Storage_Draw"},
              {EnlargeButton, "Bag_Extension"}});
    // One command serves both directions, because each place brings its container with it.
    const auto drop = [](const HandSource& source, const HandTarget& target)
    { Transfer(source.GetPlace(), target.GetPlace()); };
    for (HandKind storage : {HandKind::NormalStorage, HandKind::RewardStorage})
    {
        AddContainerCommands(storage);
        for (HandKind bag : {HandKind::NormalBag, HandKind::QuestBag})
        {
            HandShow::Instance().AddCommand(storage, bag, drop);
            HandShow::Instance().AddCommand(bag, storage, drop);
        }
    }
    StorageManager::Instance().AddListener(this);
    Balances.Add(Currency::StoredMoney, FindAll(StoredGold, 3));
}

void StorageUI::OnStorageOpened(bool isOpen)
{
    if (isOpen)
    {
        // Added at each opening and not in SetUp, as the bag asks the window that was opened last
        // first.
        ItemBagsUI::Instance().AddListener(this);
        Show();
    }
    else
    {
        ItemBagsUI::Instance().RemoveListener(this);
        ItemCounterUI::Instance().Hide(); // nobody waits for the number any more
        Hide();
    }
}

// There are fewer places for rewards.
void StorageUI::ShowPage()
{
    // With 40 slots at most, the cells 111100 to 111139 stay and the other 40 vanish. Slots below
    // that limit that he does not have yet stay visible, with a lock.
    const int32_t most = ThingContainers::Instance().Get(GetPlace(FirstCell).Container).GetMaxSlots();
    for (int32_t i = 0; i < CellCount; ++i)
    {
        Cells.Find(FirstCell + i)->SetVisible(i < most);
    }
    Cells.RefreshAll();
}

ThingPlace StorageUI::GetPlace(int32_t cell) const
{
    // Only tab 1 is the rewards. The cell 111105 is slot 5 on either page.
    return {Pages->GetCurrentTab() == 1 ? ContainerType::RewardStorage : ContainerType::NormalStorage,
            cell - FirstCell};
}

void StorageUI::OnCellClick(int32_t id, bool rightButton)
{
    const Thing* thing = FindThing(GetPlace(id));
    if (thing && rightButton)
    {
        // The thing itself says which bag it belongs to. The slot -1 names no cell, as those begin
        // at 0.
        Transfer(GetPlace(id), {thing->GetAttributes().BagFlag, -1});
    }
}

// A right click in the bag brings the thing here, as long as the player sees where it goes. None is used by mistake.
bool StorageUI::OnBagSlotAction(const ThingPlace& place, Action action)
{
    if (action == Action::RightClick && GetPlace(FirstCell).Container == ContainerType::NormalStorage)
    {
        Transfer(place, {ContainerType::NormalStorage, -1});
    }
    // On the page of rewards a right click moves nothing and still counts as taken.
    return action != Action::Click;
}

bool StorageUI::OnClick(int32_t id)
{
    using enum Currency;
    switch (id)
    {
    case TidyButton: ThingContainers::Instance().RequestTidy(GetPlace(FirstCell).Container); return true;
    case DepositButton: AskForMoney(Money, StoredMoney, &StorageManager::DepositMoney); return true;
    case DrawButton: AskForMoney(StoredMoney, Money, &StorageManager::DrawMoney); return true;
    case EnlargeButton:
        EnlargeThingContainerMgr::Instance().OfferStorage(StorageManager::Instance().GetKeeper());
        return true;
    default: return false;
    }
}

bool StorageUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TabChanged))
    {
        // The same ids stand for other places from now on, so all cells are drawn again.
        ShowPage();
    }
    return Cells.OnEvent(event);
}
