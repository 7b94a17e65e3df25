/*
 * Keeps the player's stall: what lies in its cells, at which price, and whether it is open. While
 * it is closed, changes go straight into Data; while it is open they are sent to the server and
 * applied with its answer, one question at a time, which IsAsking ensures. Opening sends all
 * entries, and the server's list then replaces them. What comes back is compared with what the
 * player typed, and a difference closes the stall. Locks hold the goods while the stall is looked
 * at, open or waiting.
 */
#include "logic/trade/stall/OwnStall.h"

#include "core/message/AskPlayer.h"
#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/pet/PetSysManager.h"
#include "logic/social/WordFilter.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/trade/NPCSellManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/deportment/StallDeportment.h"
#include "logic/world/map/MapManager.h"
#include "records/StallRecords.h"

namespace
{
// Some of the things may be sold by now, but none has another price.
bool IsAsTyped(const StallEntry* typed, const StallEntry& told)
{
    // The two negations compare whether both are pets or both are things. If 10 were typed, 7 pass
    // and 11 do not; an entry without a typed counterpart fails.
    return typed && !typed->Pet == !told.Pet && typed->Number == told.Number && typed->Price == told.Price &&
           told.Count <= typed->Count;
}

StallEntry MakeEntry(const Thing& thing, uint16_t count, uint32_t price)
{
    // The sample is made anew from the record, so the entry can be shown without the thing in the
    // bag. The Id stays unset until the server gives one.
    return {.Price = price, .Count = count, .Number = thing.GetNumber(), .Sample = Thing::Create(thing.GetRecord())};
}

StallEntry MakeEntry(const PetData& pet, uint32_t price)
{
    return {.Price = price, .Count = 1, .Number = pet.Id, .Pet = std::make_shared<const PetRecord>(pet)};
}

PetData* FindPet(uint64_t id)
{
    return PetSysManager::Instance().FindPet(uint32_t(id));
}

// Slot has two meanings: the number of a pet, or the place of a thing in the bag. The place is
// looked up only now, because the thing may have been moved since it was put in.
StallOffer MakeOffer(int32_t cell, const StallEntry& entry)
{
    if (entry.Pet)
    {
        return {.Kind = StallKind::Pet, .Slot = uint32_t(entry.Number), .Price = entry.Price};
    }
    const ThingPlace place = ThingContainers::Instance().FindPlace(entry.Number).value_or(ThingPlace());
    return {.Cell = uint8_t(cell), .Count = entry.Count, .Slot = uint32_t(place.Slot), .Price = entry.Price};
}

bool IsPossible(const StallEntry& entry)
{
    // For what has left the player GetMost is 0, so no count passes. With 5 in the bag, 1 to 5 do.
    return entry.Count != 0 && entry.Count <= OwnStall::GetMost(entry) && entry.Price != 0 &&
           entry.Price <= CurrencyManager::MostMoney;
}

// Null once it has left the bag. The server tells all of that anew on each map: they are other things then, but have
// the same mark.
const Thing* FindThing(const StallEntry& entry)
{
    const Thing* found = nullptr;
    const ThingGuid& mark = entry.Sample->GetHead().Guid;
    ThingContainers::Instance()
        .Get(ContainerType::NormalBag)
        .ForEachThing(
            [&](const ThingPlace&, const Thing& thing)
            {
                // An empty mark matches nothing, or else all things without one would be the same.
                const bool isSame = mark != ThingGuid() && thing.GetHead().Guid == mark;
                // The number decides over the mark: a thing with the same number replaces one
                // found by its mark, while a second one with the same mark does not replace the
                // first.
                found = thing.GetNumber() == entry.Number || (isSame && !found) ? &thing : found;
            });
    return found;
}

bool IsAllowed(const std::u16string& name)
{
    const bool isAllowed = !WordFilter::Instance().HasForbiddenWord(name);
    if (!isAllowed)
    {
        InformPlayer(GetMessageText("NameIllegal"));
    }
    return isAllowed;
}
}

void OwnStall::SetUp()
{
    Receive(&OwnStall::OnOpened);
    Receive(&OwnStall::OnPut);
    Receive(&OwnStall::OnTaken);
    Receive(&OwnStall::OnPriceChanged);
    Receive(&OwnStall::OnRenamed);
    Receive(&OwnStall::OnPurchase);
    Receive(&OwnStall::OnSale);
    Receive(&OwnStall::OnClosed);
    ThingContainers::Instance().AddListener(this);
    PetEventHub::Instance().Add(this);
    // With these checks the stall has a say in skills, equipment and the use of items; they are
    // refused while it is open.
    SkillMgr::Instance().AddPrechecker(this);
    EquipManage::Instance().AddEquipCheck(this);
    UseItemManager::Instance().AddUseItemCheck(this);
    MapManager::Instance().AddListener(this);
}

void OwnStall::Release()
{
    BehaviorMutexRegistry::Instance().GetList(GuardedAction::FollowTeam).Remove(Key);
}

std::u16string OwnStall::GetName() const
{
    // Name stays empty as long as the player has chosen none, and the text is then built from his
    // own name.
    return Name.empty() ? FillText("PetSys_StallName", {{u"{%name}", GetMainPlayer().GetName()}}) : Name;
}

void OwnStall::TellChanged()
{
    Listeners.Notify([](IStallEvent& listener) { listener.OnOwnStallChanged(); });
}

void OwnStall::Hold(bool isLookedAt)
{
    IsLookedAt = isLookedAt;
    LockAll();
}

// False for what is gone, or belongs to somebody else for now.
OwnStall::Held OwnStall::HoldOwn(const StallEntry& entry)
{
    if (entry.Pet)
    {
        return {.Pet = PetLock(uint32_t(entry.Number), PetSysManager::InStall)};
    }
    const std::optional<ThingPlace> place = ThingContainers::Instance().FindPlace(entry.Number);
    return {.Thing = place ? ThingLock(*place, ThingLockState::StallSale) : ThingLock()};
}

// An entry that somebody else holds now is tried again with the next change. Listeners of a lock may change the stall.
void OwnStall::LockAll()
{
    // One of these reasons is enough. Once none is left, all cells are released, though their
    // entries stay.
    const bool isHeld = IsLookedAt || IsOn || IsAsking;
    for (int32_t cell = 0; cell < StallData::CellCount; ++cell)
    {
        Held& lock = Locks[size_t(cell)];
        // Read anew for each cell, since taking or releasing the lock before may have changed the
        // entries.
        const StallEntry* entry = Data.Get(cell);
        if (!entry || !isHeld)
        {
            lock = {};
        }
        else if (!lock)
        {
            lock = HoldOwn(*entry);
        }
    }
}

// As it is by now. False when it is no longer for sale: he has used it up, moved it out of the bag or bound it to
// himself, or it was a pet that has left him.
bool OwnStall::Renew(StallEntry& entry) const
{
    if (entry.Pet)
    {
        const PetData* pet = FindPet(entry.Number);
        entry.Pet = pet ? std::make_shared<const PetRecord>(*pet) : nullptr;
        return pet;
    }
    const Thing* thing = FindThing(entry);
    if (!thing || thing->GetHead().IsBound)
    {
        return false;
    }
    // A thing found by its mark has a new number, which later searches and offers rely on.
    entry.Number = thing->GetNumber();
    entry.Sample = Thing::Create(thing->GetRecord());
    // With 10 entered and 6 left in the bag, a closed stall offers 6. The count does not grow
    // again by itself when more are added.
    entry.Count = IsOn ? entry.Count : std::min(entry.Count, thing->GetCount()); // the server counts an open one
    return true;
}

void OwnStall::Review()
{
    for (int32_t cell = 0; cell < StallData::CellCount; ++cell)
    {
        StallEntry* entry = Data.Get(cell);
        if (entry && !Renew(*entry))
        {
            Data.Remove(cell);
        }
    }
    // Follows the removals, so that the locks of emptied cells are released, and comes before the
    // listeners look at the stall.
    LockAll();
    TellChanged();
}

bool OwnStall::CanPut(const ThingPlace& place, int32_t cell) const
{
    const Thing* thing = place.Container == ContainerType::NormalBag ? FindThing(place) : nullptr;
    // These cases are turned down without a word; the ones below are told to the player.
    if (!thing || IsAsking || cell < 0 || cell >= StallData::CellCount)
    {
        return false;
    }
    // The first reason that applies is the one he reads. A taken cell is only an obstacle while
    // the stall is open: in a closed one the new thing replaces the old.
    const char* refusal = cell >= StallData::FirstPet ? "Stall_PetsOnly"
                          : thing->IsLocked()         ? "StallTip_142"
                          : thing->GetHead().IsBound  ? "StallTip_143"
                          : IsOn && Data.Get(cell)    ? "Stall_CellTaken"
                                                      : nullptr;
    if (refusal)
    {
        TellPlayer(refusal);
    }
    return !refusal;
}

// The largest count that can be offered: the whole stack of a thing, 1 for a pet, and 0 for either
// once the player no longer has it.
uint16_t OwnStall::GetMost(const StallEntry& entry)
{
    const Thing* thing = entry.Pet ? nullptr : FindThing(entry);
    return thing ? thing->GetCount() : entry.Pet && FindPet(entry.Number) ? 1 : 0;
}

void OwnStall::Put(const ThingPlace& place, int32_t cell, const Offer& offer)
{
    // The count is checked before it is narrowed to 16 bits: 65537 would otherwise pass as 1.
    if (CanPut(place, cell) && offer.Count <= UINT16_MAX)
    {
        Put(cell, MakeEntry(*FindThing(place), uint16_t(offer.Count), offer.Price));
    }
}

bool OwnStall::CanPutPet(uint32_t pet) const
{
    const PetData* data = FindPet(pet);
    if (!data || IsAsking || !CanArrangePets())
    {
        return false;
    }
    const bool isIdle = data->State == PetState::Idle;
    if (!isIdle)
    {
        TellPlayer("Trade_PetBusy");
    }
    // A lack of free cells for pets is not told, unlike a busy pet.
    return isIdle && Data.FindFreePetCell() != -1;
}

// Pets can be put in or changed only before the opening. Asking this also tells the player so,
// which is why callers ask it after their silent checks.
bool OwnStall::CanArrangePets() const
{
    if (IsOn)
    {
        TellPlayer("Stall_PetsFirst");
    }
    return !IsOn;
}

void OwnStall::PutPet(uint32_t pet, uint32_t price)
{
    if (CanPutPet(pet))
    {
        Put(Data.FindFreePetCell(), MakeEntry(*FindPet(pet), price));
    }
}

void OwnStall::Put(int32_t cell, StallEntry entry)
{
    if (!IsPossible(entry))
    {
        return;
    }
    if (!IsOn)
    {
        // LockAll keeps a lock that holds, so the one on the former entry has to go first, or the
        // new one would lie there unheld.
        Locks[size_t(cell)] = {};
        Data.Put(cell, std::move(entry));
        LockAll();
        TellChanged();
        return;
    }
    AskedCell = cell;
    Asked = std::move(entry);
    // The entry is not in Data before the server agrees, so LockAll does not know of it; this
    // holds the goods until the waiting stops.
    AskedHold = HoldOwn(Asked);
    SendRecord(PutIntoStallRequest{MakeOffer(cell, Asked)});
    Await();
}

// The number guards against a cell that holds something else than the caller saw. While an answer
// is awaited nothing is found, so no second change can start.
const StallEntry* OwnStall::Find(int32_t cell, uint64_t number) const
{
    const StallEntry* entry = Data.Get(cell);
    return entry && entry->Number == number && !IsAsking ? entry : nullptr;
}

void OwnStall::ChangeOffer(int32_t cell, uint64_t number, const Offer& offer)
{
    const StallEntry* entry = Find(cell, number);
    if (entry && entry->Pet && !CanArrangePets())
    {
        return;
    }
    StallEntry changed = entry ? *entry : StallEntry();
    changed.Price = offer.Price;
    changed.Count = uint16_t(offer.Count);
    // Tests the count as it was given, not the narrowed copy above, so 65537 is turned down rather
    // than taken as 1.
    if (!entry || offer.Count > UINT16_MAX || !IsPossible(changed))
    {
        return;
    }
    if (!IsOn)
    {
        // The goods in the cell stay the same, so their lock may stay as well.
        Data.Put(cell, std::move(changed));
        TellChanged();
        return;
    }
    // OnPriceChanged compares the server's answer with this.
    AskedCell = cell;
    Asked = std::move(changed);
    SendRecord(StallPriceRequest{uint16_t(offer.Count), offer.Price, Asked.Id});
    Await();
}

void OwnStall::Remove(int32_t cell, uint64_t number)
{
    const StallEntry* entry = Find(cell, number);
    if (entry && IsOn)
    {
        // The entry stays in its cell until OnTaken, for the server may say no.
        SendRecord(TakeFromStallRequest{entry->Id});
        Await();
    }
    else if (entry)
    {
        Data.Remove(cell);
        LockAll();
        TellChanged();
    }
}

void OwnStall::Open(const std::u16string& name)
{
    const bool isFree = BehaviorMutexRegistry::Instance().GetList(GuardedAction::OpenStall).IsEmpty();
    if (IsOn || IsAsking || !isFree || !GetMainPlayer().CanAct() || !IsAllowed(name))
    {
        return;
    }
    ObjectWalk::Instance().StopWalk(GetMainPlayer()); // the stall will stand where he is now
    // Tries again for goods that somebody else held. The stall is neither open nor waiting here,
    // so locks are only taken while it is looked at: with entries in it, Hold(true) has to come
    // before Open.
    LockAll();
    OpenStallRequest request{name.empty() ? GetName() : name, {}};
    for (int32_t cell = 0; cell < StallData::CellCount; ++cell)
    {
        const StallEntry* entry = Data.Get(cell);
        // One entry without a lock stops the whole opening, before anything is sent.
        if (entry && !Locks[size_t(cell)])
        {
            TellPlayer("StallTip_142");
            return;
        }
        if (entry)
        {
            request.Offers.push_back(MakeOffer(cell, *entry));
        }
    }
    SendRecord(std::move(request));
    Await();
}

void OwnStall::Close()
{
    // Does nothing while another answer is awaited, so whoever must close at once has to stop the
    // waiting first.
    if (IsOn && !IsAsking)
    {
        SendRecord(CloseStallRequest());
        Await();
    }
}

void OwnStall::Rename(const std::u16string& name)
{
    if (IsAsking || !IsAllowed(name))
    {
        return;
    }
    if (IsOn)
    {
        // The server gets a full name even for an empty one, while a closed stall keeps it empty
        // and GetName fills it in.
        SendRecord(RenameStallRequest{name.empty() ? GetName() : name});
        Await();
        return;
    }
    Name = name;
    TellChanged();
}

void OwnStall::Await()
{
    // Set before the listeners are told, so they already see the stall waiting. The timer ends
    // this if no answer comes.
    IsAsking = true;
    TimerManager::Instance().AddTimer(this, 0, LongestAnswer, false, 0);
    TellChanged();
}

void OwnStall::StopWaiting()
{
    IsAsking = false;
    TimerManager::Instance().RemoveTimers(this);
    // Goods that were accepted meanwhile are held by the lock of their cell after the next
    // LockAll.
    AskedHold = {};
}

void OwnStall::OnTimer(int32_t, uintptr_t)
{
    StopWaiting();
    // Waiting was perhaps the only reason for the locks, so they are looked through again.
    LockAll();
    TellChanged();
}

// The stall has it now as the server says. False when the player has typed something else.
bool OwnStall::Adopt(const OwnStallEntry& told, const StallEntry* typed)
{
    const bool isPet = told.Kind == StallKind::Pet;
    const PetData* pet = isPet ? FindPet(told.Slot) : nullptr;
    const Thing* thing = isPet ? nullptr : FindThing({ContainerType::NormalBag, int32_t(told.Slot)});
    const int32_t known = isPet ? Data.FindPet(told.Slot) : -1;
    // The server's cell counts for things only. A pet keeps the cell where it already lies, or
    // takes the first free one.
    const int32_t cell = !isPet ? told.Cell : known != -1 ? known : Data.FindFreePetCell();
    // What the player does not have, or what has no fitting cell, is not entered at all and counts
    // as a difference.
    if ((!pet && !thing) || cell == -1 || (thing && cell >= StallData::FirstPet))
    {
        return false;
    }
    StallEntry entry = pet ? MakeEntry(*pet, told.Price) : MakeEntry(*thing, told.Count, told.Price);
    entry.Id = told.Id;
    // Compared before the move below empties the entry. It is entered even when it differs, since
    // that is what the server sells until the stall is closed.
    const bool isAsTyped = IsAsTyped(typed, entry);
    Data.Put(cell, std::move(entry));
    return isAsTyped;
}

void OwnStall::Distrust()
{
    TellPlayer("Stall_NotAsTyped");
    StopWaiting(); // for something else
    Close();
}

void OwnStall::OnOpened(const StallOpened& opened)
{
    StopWaiting();
    if (opened.Result != StallOpened::Done)
    {
        if (opened.Result == StallOpened::NoPlace || opened.Result == StallOpened::NotNow)
        {
            TellPlayer(Format("StallTip_%u", opened.Result));
        }
        LockAll();
        TellChanged();
        return;
    }
    // Keeps what the player typed while Data is filled from the server's list. OnPut needs it
    // later too, for pets that follow the opening.
    Prepared = Data;
    Data.Clear();
    bool isAsTyped = true;
    for (const OwnStallEntry& entry : opened.Entries)
    {
        const StallEntry* typed = entry.Kind == StallKind::Pet ? FindPrepared(entry) : Prepared.Get(entry.Cell);
        // Adopt stands before isAsTyped so that it runs for the entries after a difference as
        // well; the other way round they would be missing from Data. An entry that is not for sale
        // is passed over and counts as no difference.
        isAsTyped = (!entry.IsForSale || Adopt(entry, typed)) && isAsTyped;
    }
    Name = opened.Name;
    // Comes before Distrust, because Close only works on a stall that is open.
    Begin(opened.Place);
    if (!isAsTyped)
    {
        Distrust();
    }
}

void OwnStall::Begin(const glm::vec2& place)
{
    IsOn = true;
    // Data was filled anew, so the old locks may belong to other entries of the same cells. All
    // are dropped and taken again.
    Locks = {};
    LockAll();
    Player& player = GetMainPlayer();
    ObjectWalk::Instance().StopWalk(player);
    // The server's place is flat: its y becomes z here, and the height stays. A place of (10, 20)
    // gives x 10 and z 20.
    player.SetPosition({place.x, player.GetPosition().y, place.y});
    ShowAtStall(player, true);
    BehaviorMutexRegistry::Instance().GetList(GuardedAction::FollowTeam).Add(Key);
    Listeners.Notify([&](IStallEvent& listener) { listener.OnStallNamed(player.GetId()); });
    TellChanged();
}

// The entries that are left lie there for the next time.
void OwnStall::End()
{
    StopWaiting();
    // Listeners hear of a closing only if the stall was open. The locks below see it closed
    // already and are released unless it is looked at.
    const bool wasOpen = std::exchange(IsOn, false);
    LockAll();
    if (wasOpen)
    {
        Player& player = GetMainPlayer();
        ShowAtStall(player, false);
        BehaviorMutexRegistry::Instance().GetList(GuardedAction::FollowTeam).Remove(Key);
        Listeners.Notify([&](IStallEvent& listener) { listener.OnStallNamed(player.GetId()); });
    }
    TellChanged();
}

void OwnStall::OnClosed(const StallClosed& closed)
{
    if (closed.IsDone && closed.Owner == GetMainPlayer().GetId())
    {
        End();
    }
}

const StallEntry* OwnStall::FindPrepared(const OwnStallEntry& pet) const
{
    return Prepared.Get(Prepared.FindPet(pet.Slot));
}

// Nobody asks for pets then: those that he has put in before may follow the stall.
void OwnStall::OnPut(const StallThingPut& put)
{
    const bool isPet = put.IsDone && put.Entry.Kind == StallKind::Pet;
    // A pet that was put in answers no question, so it must not end the waiting for another one. A
    // failure ends it for either kind.
    if (!isPet)
    {
        StopWaiting();
    }
    if (put.IsDone && IsOn)
    {
        const bool isAsked = put.Entry.Cell == AskedCell;
        // A thing is compared with the question only in the cell that was asked for. In any other
        // cell nothing was typed, so it counts as a difference and closes the stall.
        const bool isAsTyped = Adopt(put.Entry, isPet ? FindPrepared(put.Entry) : isAsked ? &Asked : nullptr);
        LockAll();
        TellChanged();
        if (!isAsTyped)
        {
            Distrust();
        }
        return;
    }
    TellChanged();
}

void OwnStall::OnTaken(const StallThingTaken& taken)
{
    StopWaiting();
    if (taken.IsDone && IsOn)
    {
        // The server names the entry by its Id, not by its cell.
        Data.Remove(Data.Find(taken.Id));
        LockAll();
    }
    TellChanged();
}

void OwnStall::OnPriceChanged(const StallPriceChanged& changed)
{
    StopWaiting();
    const int32_t cell = Data.Find(changed.OldId);
    StallEntry* entry = changed.IsDone && IsOn ? Data.Get(cell) : nullptr;
    if (entry)
    {
        // A copy, because the entry is overwritten below. If nobody asked about this cell, its
        // former state is the measure, so another price or a higher count closes the stall.
        const StallEntry typed = cell == AskedCell ? Asked : *entry;
        // The entry goes on under a new Id, which later requests must use.
        entry->Id = changed.Id;
        entry->Price = changed.Price;
        entry->Count = changed.Count;
        if (!IsAsTyped(&typed, *entry))
        {
            Distrust();
        }
    }
    TellChanged();
}

void OwnStall::OnRenamed(const StallRenamed& renamed)
{
    if (renamed.Owner != GetMainPlayer().GetId())
    {
        return;
    }
    StopWaiting();
    if (renamed.IsDone)
    {
        Name = renamed.Name;
        Listeners.Notify([&](IStallEvent& listener) { listener.OnStallNamed(renamed.Owner); });
    }
    TellChanged();
}

void OwnStall::OnSale(const OwnStallSale& sale)
{
    if (const StallEntry* entry = IsOn ? Data.Get(Data.Find(sale.Id)) : nullptr)
    {
        // Only adds to the list of sales. The goods leave the cell in OnPurchase, which finds the
        // entry by the same kind of Id.
        Data.AddSale({entry->GetName(), entry->Count, entry->Price, TimeTools::Now()});
    }
}

void OwnStall::OnPurchase(const StallPurchase& purchase)
{
    const bool isHere = IsOn && purchase.Owner == GetMainPlayer().GetId() && purchase.Result == StallPurchase::Done;
    const int32_t cell = Data.Find(purchase.Id);
    const StallEntry* entry = isHere ? Data.Get(cell) : nullptr;
    if (!entry)
    {
        return;
    }
    // Told before TakeAway changes the entry that the name and the total come from.
    TellSold(entry->GetName(), purchase.Count, entry->GetTotal(purchase.Count), Currency::Money);
    Data.TakeAway(cell, purchase.Count);
    LockAll();
    TellChanged();
}

// True while the stall is open, and then the player reads why. The checks below differ in sense:
// IsForbidden passes the result on, while the others turn it round, as they ask what is allowed.
bool OwnStall::Refuse() const
{
    if (IsOn)
    {
        TellPlayer("StallTip_140");
    }
    return IsOn;
}

bool OwnStall::IsForbidden(uint16_t, uint8_t) const
{
    return Refuse();
}

bool OwnStall::CanEquip(int32_t, const Equipment&)
{
    return !Refuse();
}

bool OwnStall::CanUnequip(int32_t, const Equipment&)
{
    return !Refuse();
}

bool OwnStall::CanUseItem(const Item&)
{
    return !Refuse();
}
