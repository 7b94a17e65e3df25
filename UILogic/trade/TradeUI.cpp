/*
 * Puts the state of TradeManager on the screen and sends the player's steps back to it.
 * OnTradeOpened prepares the window, OnTradeChanged redraws money, marks and cells, and Refresh
 * sets what also depends on time. Offered things are read from the manager for each cell, while
 * the player's money stays in the edits until he locks his offer. SetUp must come first, as it
 * opens the window and collects the widgets that the other methods use.
 */
#include "UILogic/trade/TradeUI.h"

#include "gui/text/TextLayout.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/social/RelationManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"
#include "UILogic/cell/ContainerCommands.h"
#include "UILogic/cell/ThingCell.h"

using enum TradeSide;

namespace
{
// Both runs of cells have room for 119 ids: 114001 to 114119, and 114131 to 114249. A larger
// SlotCount would run into the next id named here.
constexpr int32_t WindowId = 114000, FirstOwnCell = 114001, FirstOtherCell = 114131;
constexpr int32_t TradeButton = 114120, CancelButton = 114121, OwnGold = 114122, LockButton = 114125;
constexpr int32_t OwnLockMark = 114126, OtherGold = 114250, OtherLockMark = 114253, OwnName = 114260,
                  OtherName = 114261;
constexpr int32_t OwnPets = 114262, OtherPets = 114263, AllPets = 114264, OfferPet = 114265, TakePetBack = 114266,
                  LookAtPet = 114267;

bool IsOwnCell(int32_t id)
{
    return id >= FirstOwnCell && id < FirstOwnCell + TradeManager::SlotCount;
}
}

void TradeUI::SetUp()
{
    Open("TradeUI.xml", WindowId);
    // Three ids in a row, 114122 to 114124; the next one is the lock button.
    OwnMoney.Widgets = FindAll(OwnGold, 3);
    OtherMoney.Widgets = FindAll(OtherGold, 3);
    Find(OwnName)->SetTextFormat(UI::TextCentre);
    Find(OtherName)->SetTextFormat(UI::TextCentre);
    Cells.Add(FindAll(FirstOwnCell, TradeManager::SlotCount));
    Cells.Add(FindAll(FirstOtherCell, TradeManager::SlotCount));
    AddSlotCommands(
        HandKind::TradePanel, [](const ThingPlace& place, int32_t slot) { TradeManager::Instance().Put(place, slot); },
        [](int32_t slot) { TradeManager::Instance().Remove(slot); });
    TradeManager::Instance().AddListener(this);
    // Before the pet widgets are looked up: this loads the layout if they are not there yet, and
    // sees to it that their events come here.
    OpenBeside("TradeUI.xml", AllPets);
    const auto list = [this](int32_t id) { return Find<UI::GUIListBox>(id); };
    Pets =
        TradePets({list(OwnPets), list(OtherPets), list(AllPets), Find(OfferPet), Find(TakePetBack), Find(LookAtPet)});
    PetWindow = Find(AllPets)->GetWindow();
}

// A player who cannot be asked now refuses at once.
void TradeUI::OnTradeWanted(const PlayerObject* asker)
{
    const auto answer = [](bool accepts)
    { accepts ? TradeManager::Instance().Accept() : TradeManager::Instance().Refuse(); };
    constexpr const char* key = "TradeRequestText";
    if (!asker)
    {
        Wishes.Withdraw();
    }
    else if (!Wishes.Ask({asker->GetRoleId(), key, asker->GetName() + GetMessageText(key)}, answer))
    {
        answer(false);
    }
}

void TradeUI::OnTradeOpened(bool isOpen)
{
    if (!isOpen)
    {
        Hide();
        return;
    }
    // Just while the trade is open: OnHidden removes it, or right clicks in the bag would go on
    // offering things.
    ItemBagsUI::Instance().AddListener(this);
    // OnTradeChanged leaves these edits alone until the offer is locked, so the sum of the last
    // trade has to go here.
    OwnMoney.Clear();
    Find(OwnName)->SetText(GetMainPlayer().GetName());
    const std::u16string& partner = TradeManager::Instance().GetPartnerName();
    const bool isFriend = RelationManager::Instance().FindByName(RelationKind::Friend, partner);
    Find(OtherName)->SetText(partner + GetMessageText(isFriend ? "TradeIsFriend1" : "TradeIsFriend0"));
    Show();
    OnTradeChanged();
}

// Comes however the window disappears, as LayoutWindow watches whether it is seen. Closing it thus
// cancels the trade, and Cancel is also called after the manager itself has ended one.
void TradeUI::OnHidden()
{
    ItemBagsUI::Instance().RemoveListener(this);
    TradeManager::Instance().Cancel();
}

void TradeUI::OnTradeChanged()
{
    const TradeManager& trade = TradeManager::Instance();
    const bool isLocked = trade.IsLocked(Own);
    // Until then the edits hold what he is typing, and a change by the partner must not wipe it
    // out.
    if (isLocked)
    {
        OwnMoney.Show(trade.GetMoney(Own));
    }
    OtherMoney.Show(trade.GetMoney(Other));
    for (const UI::ElementRef<>& edit : OwnMoney.Widgets)
    {
        edit->SetEnable(trade.CanChange());
    }
    Find(OwnLockMark)->SetVisible(isLocked);
    Find(OtherLockMark)->SetVisible(trade.IsLocked(Other));
    Cells.RefreshAll();
    Refresh();
}

// The last button waits until there was time to look.
void TradeUI::Refresh()
{
    const TradeManager& trade = TradeManager::Instance();
    Find(LockButton)->SetEnable(trade.CanLock());
    Find(TradeButton)->SetEnable(trade.CanConfirm());
    Pets.Refresh();
    // When the layout has the pets in the main window, both are the same, and hiding it for want
    // of pets would hide the whole trade.
    if (PetWindow.Get() != GetWindow().Get())
    {
        PetWindow->SetVisible(trade.IsOpen() && Pets.AreAny());
    }
    // Time brings no event, so this asks for the next refresh itself. CheckShown clears its flag
    // before it calls Refresh, which keeps this request alive.
    RefreshLater();
}

CellView TradeUI::GetCell(int32_t id) const
{
    const bool isOwn = IsOwnCell(id);
    // Both sides count their slots from 0: the ids 114003 and 114133 are each slot 2 of their
    // side.
    const int32_t slot = id - (isOwn ? FirstOwnCell : FirstOtherCell);
    CellView view = ShowThing(TradeManager::Instance().GetThing(isOwn ? Own : Other, slot));
    const HandSource& held = HandShow::Instance().GetSource();
    // A thing in the hand is still part of the offer, so its cell shows it as covered and not as
    // empty.
    view.IsCovered = isOwn && held.Kind == HandKind::TradePanel && held.Index == slot;
    return view;
}

HandSource TradeUI::GetHandSource(int32_t id) const
{
    const int32_t slot = id - FirstOwnCell;
    const bool canLeave = IsOwnCell(id) && TradeManager::Instance().GetThing(Own, slot);
    return canLeave ? HandSource{.Kind = HandKind::TradePanel, .Index = slot} : HandSource();
}

HandTarget TradeUI::GetHandTarget(int32_t id) const
{
    return IsOwnCell(id) ? HandTarget{HandKind::TradePanel, id - FirstOwnCell} : HandTarget();
}

void TradeUI::OnCellClick(int32_t id, bool rightButton)
{
    if (rightButton && IsOwnCell(id))
    {
        TradeManager::Instance().Remove(id - FirstOwnCell);
    }
}

// When he has less than he has typed, he looks at it, and locks it or not: with another click than a double one.
void TradeUI::Lock()
{
    const uint64_t now = Clock::Milliseconds();
    // A click too soon after a correction is dropped, or the second half of a double click would
    // lock the corrected sum before he has read it.
    if (now - Corrected >= DoubleClickTime && !TradeManager::Instance().Lock(OwnMoney.Get()))
    {
        OwnMoney.Show(CurrencyManager::Instance().Get(Currency::Money));
        Corrected = now;
    }
}

bool TradeUI::OnClick(int32_t id)
{
    TradeManager& trade = TradeManager::Instance();
    switch (id)
    {
    case LockButton: Lock(); return true;
    case TradeButton: trade.Confirm(); return true;
    case CancelButton: trade.Cancel(); return true;
    // LayoutWindow passes a click that is refused here to OnWidgetEvent, which is how the pet
    // buttons get theirs.
    default: return false;
    }
}

// Also when his offer is locked: he does not mean to use the thing, or to sell it to somebody else.
bool TradeUI::OnBagSlotAction(const ThingPlace& place, Action action)
{
    const bool isOffered = action == Action::RightClick;
    if (isOffered)
    {
        TradeManager& trade = TradeManager::Instance();
        trade.Put(place, trade.FindFreeSlot());
    }
    return isOffered;
}
