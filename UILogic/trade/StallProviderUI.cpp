/*
 * Runs the player's own stall: putting things and pets up for sale, changing prices, removing
 * offers, opening, closing and renaming. Drags, bag clicks and cell clicks lead to the Ask
 * methods, which check first, then open Question with a function that does the work once he
 * agrees. That function also owns the lock on the thing or pet, so dropping the question frees it.
 * Changes go to OwnStall, and its event brings a later Refresh. The bag is listened to, and the
 * stall held, from OnShown to OnHidden.
 */
#include "UILogic/trade/StallProviderUI.h"

#include "core/message/AskPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/pet/PetSysManager.h"
#include "logic/trade/stall/StallConfig.h"
#include "logic/world/map/MapManager.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"
#include "UILogic/cell/ContainerCommands.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/pet/PetList.h"
#include "UILogic/pet/PetViewUI.h"

namespace
{
constexpr int32_t NameEdit = 450001, OwnerText = 450002, RenameButton = 450003, ReleaseButton = 450004,
                  TaxText = 450005, SwitchButton = 450006, PriceButton = 450007, RemoveButton = 450008,
                  PriceWindow = 450200;

OwnStall& GetStall()
{
    return StallManager::Instance().GetOwn();
}
}

void StallProviderUI::SetUp()
{
    Open("StallProviderUI.xml");
    LuaSystem::Instance().Bind("UIShow.ShowStallUI", [] { Instance().Toggle(); });
    AddPetCells();
    SetCloseButtons({ReleaseButton}); // nothing is held for a stall that nobody sees
    Question.Open("StallProviderUI.xml", PriceWindow, true);
    AddSlotCommands(
        HandKind::Stall, [this](const ThingPlace& place, int32_t slot) { AskPrice(place, slot); },
        [this](int32_t slot) { AskToRemove(slot); });
}

const StallData& StallProviderUI::GetData() const
{
    return GetStall().GetData();
}

void StallProviderUI::OnShown()
{
    // A bag action means a sale only while this window is shown; OnHidden takes the listener away
    // again.
    ItemBagsUI::Instance().AddListener(this);
    GetStall().Hold(true);
    Find(OwnerText)->SetText(GetMainPlayer().GetName());
    ShowName();
    Refresh();
}

void StallProviderUI::OnHidden()
{
    ItemBagsUI::Instance().RemoveListener(this);
    // Hiding the question drops its function, and with it the lock on a thing or pet whose price
    // was being asked.
    Question.Hide();
    GetStall().Hold(false);
}

void StallProviderUI::ShowName()
{
    Find(NameEdit)->SetText(GetStall().GetName());
}

void StallProviderUI::OnStallNamed(uint32_t owner)
{
    if (owner == GetMainPlayer().GetId())
    {
        ShowName();
    }
    if (owner == GetMainPlayer().GetId() && !GetStall().IsOpen())
    {
        Hide(); // he is done with it, and can use his things again
    }
}

void StallProviderUI::Refresh()
{
    StallWindow::Refresh();
    const bool isReady = !GetStall().IsWaiting(), isChosen = GetChosen() != nullptr;
    Find(SwitchButton)->SetText(GetMessageText(GetStall().IsOpen() ? "Stall_StopStall" : "Stall_StartStall"));
    Find(SwitchButton)->SetEnable(isReady);
    Find(RenameButton)->SetEnable(isReady);
    Find(PriceButton)->SetEnable(isReady && isChosen);
    Find(RemoveButton)->SetEnable(isReady && isChosen);
    const StallArea* area = StallConfig::Instance().GetStallArea(uint16_t(MapManager::Instance().GetCurMapID()));
    Find(TaxText)->SetText(area ? Format(u"%g%%", double(area->Tax) * 100) : u"");
}

// Until he has answered, the question holds the thing.
void StallProviderUI::AskPrice(const ThingPlace& place, int32_t slot)
{
    Question.Hide(); // it may hold this thing
    // The result of FindThing is dereferenced right after, so this check has to stay ahead of it.
    if (!GetStall().CanPut(place, slot))
    {
        return;
    }
    const Thing& thing = *FindThing(place);
    const uint16_t count = thing.GetCount();
    const StallEntry entry = {.Price = 1, .Count = count, .Sample = Thing::Create(thing.GetRecord())};
    // Copies of the answer function share this one lock, which lasts until the last of them is
    // gone.
    const auto held = std::make_shared<ThingLock>(place, ThingLockState::Stall);
    Question.Ask(entry, count,
                 [=, this](uint32_t count, uint32_t price)
                 {
                     // The place is read before the lock is given up, because the empty lock put
                     // in its stead no longer knows it. It is asked anew since it may not be the
                     // place from the start; if there is none, nothing is put up.
                     const std::optional<ThingPlace> there = held->GetPlace();
                     *held = {};
                     if (there)
                     {
                         GetStall().Put(*there, slot, {count, price});
                         Choose(slot);
                     }
                 });
}

// Each pet that is not for sale has one of the cells that the others leave free. Null for another cell.
const PetData* StallProviderUI::FindPetToSell(int32_t slot) const
{
    const StallData& stall = GetData();
    std::vector<const PetData*> pets;
    for (const Ref<PetData>& pet : PetSysManager::Instance().GetPetList())
    {
        stall.FindPet(pet->Id) == -1 ? pets.push_back(pet.Get()) : void();
    }
    // Counts the free cells before this one to find which unsold pet belongs here. If the first
    // pet cell is taken, the second free, the third taken and the fourth free, the fourth gets
    // index 1, the second unsold pet. With fewer unsold pets than that, the cell stays empty.
    size_t index = 0;
    for (int32_t cell = StallData::FirstPet; cell < slot; ++cell)
    {
        index += stall.Get(cell) ? 0 : 1;
    }
    const bool isFree = slot >= StallData::FirstPet && !stall.Get(slot);
    return isFree && index < pets.size() ? pets[index] : nullptr;
}

CellView StallProviderUI::GetCell(int32_t id) const
{
    const PetData* pet = FindPetToSell(GetSlot(id));
    // The pet's text about selling is passed on only while the stall is closed.
    CellView view = !pet                  ? StallWindow::GetCell(id)
                    : GetStall().IsOpen() ? ShowPet(*pet)
                                          : ShowPet(*pet, "Stall_PetTip");
    // Set after the base class has cleared it, so that just the pets not for sale are covered.
    view.IsCovered = pet;
    return view;
}

void StallProviderUI::OnCellClick(int32_t id, bool rightButton)
{
    // The base class moves the choice first, so that GetChosen() below speaks of the clicked cell.
    // A cell with an unsold pet has no entry of its own, hence the separate search.
    StallWindow::OnCellClick(id, rightButton);
    const PetData* pet = FindPetToSell(GetSlot(id));
    const StallEntry* entry = GetChosen();
    if (pet)
    {
        rightButton ? PetViewUI::Instance().Show(*pet) : AskPetPrice(pet->Id);
    }
    else if (rightButton && entry && entry->Pet)
    {
        PetViewUI::Instance().Show(*entry->Pet);
    }
}

void StallProviderUI::AskPetPrice(uint32_t pet)
{
    Question.Hide(); // it may hold this one
    if (!GetStall().CanPutPet(pet))
    {
        return;
    }
    // A copy, so the question shows the pet as it was when asked, whatever becomes of the pet
    // list.
    const auto record = std::make_shared<const PetRecord>(*PetSysManager::Instance().FindPet(pet));
    const auto held = std::make_shared<PetLock>(pet, PetSysManager::InStall);
    Question.Ask({.Price = 1, .Count = 1, .Pet = record}, 1,
                 [=, this](uint32_t, uint32_t price)
                 {
                     *held = {};
                     // The free cell is looked up before PutPet, since once the pet is in the
                     // stall the first free one may be another.
                     Choose(GetData().FindFreePetCell());
                     GetStall().PutPet(pet, price);
                 });
}

void StallProviderUI::AskNewPrice()
{
    const StallEntry* entry = GetChosen();
    // Zero stands for no choice too, so the test below also guards the entry pointer.
    const uint16_t most = entry ? OwnStall::GetMost(*entry) : 0;
    if (most != 0 && (!entry->Pet || GetStall().CanArrangePets()))
    {
        // Slot and number are kept as values, not the pointer to the entry, because the stall can
        // change while the question is open.
        Question.Ask(*entry, most,
                     [slot = GetChosenSlot(), number = entry->Number](uint32_t count, uint32_t price) {
                         GetStall().ChangeOffer(slot, number, {count, price});
                     });
    }
}

void StallProviderUI::AskToRemove(int32_t slot)
{
    if (const StallEntry* entry = GetData().Get(slot))
    {
        AskPlayer(GetMessageText("Stall_ConfirmDel"),
                  [slot, number = entry->Number] { GetStall().Remove(slot, number); });
    }
}

// The second click of a double one would undo the first.
void StallProviderUI::OpenOrClose()
{
    const uint64_t now = Clock::Milliseconds();
    // The time is stored even when the click is ignored, so each click has to keep its distance
    // from the one just before it. If DoubleClickTime were 500, clicks at 1000, 1300 and 1700
    // would switch once: the last comes 700 after the first, but only 400 after the second.
    if (now - std::exchange(Switched, now) >= DoubleClickTime)
    {
        GetStall().IsOpen() ? GetStall().Close() : GetStall().Open(Find(NameEdit)->GetText());
    }
}

bool StallProviderUI::OnClick(int32_t id)
{
    switch (id)
    {
    case RenameButton: GetStall().Rename(Find(NameEdit)->GetText()); return true;
    case SwitchButton: OpenOrClose(); return true;
    case PriceButton: AskNewPrice(); return true;
    case RemoveButton: AskToRemove(GetChosenSlot()); return true;
    default: return false;
    }
}

bool StallProviderUI::OnBagSlotAction(const ThingPlace& place, Action action)
{
    if (action == Action::Click)
    {
        return false;
    }
    // Takes the first empty cell for things. When all are taken, slot ends at FirstPet, and it is
    // left to CanPut in AskPrice to decide.
    int32_t slot = 0;
    while (slot < StallData::FirstPet && GetData().Get(slot))
    {
        ++slot;
    }
    AskPrice(place, slot);
    return true;
}

HandSource StallProviderUI::GetHandSource(int32_t id) const
{
    // An unsold pet is no entry of the stall, so its cell gives nothing to drag.
    return GetData().Get(GetSlot(id)) ? HandSource{.Kind = HandKind::Stall, .Index = GetSlot(id)} : HandSource();
}

HandTarget StallProviderUI::GetHandTarget(int32_t id) const
{
    return {HandKind::Stall, GetSlot(id)};
}
