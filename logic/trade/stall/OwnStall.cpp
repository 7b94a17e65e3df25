#include "logic/trade/stall/OwnStall.h"

#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/object/deportment/StallDeportment.h"
#include "logic/social/WordFilter.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/trade/stall/StallRecords.h"
#include "logic/world/MapManager.h"
#include "logic/world/ObjectWalk.h"

namespace
{
constexpr uint8_t ThingKind = 0;

// What was offered at first may be fewer by now, but none of them for another price.
bool IsAsTyped(const StallEntry* typed, const StallEntry& told)
{
    return typed && typed->Number == told.Number && typed->Price == told.Price && told.Count <= typed->Count;
}

std::shared_ptr<const Thing> Copy(const Thing& thing)
{
    return Thing::Create(thing.GetRecord());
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
                const bool isSame = mark != ThingGuid() && thing.GetHead().Guid == mark;
                found = thing.GetNumber() == entry.Number || (isSame && !found) ? &thing : found;
            });
    return found;
}

bool IsAllowed(const std::u16string& name)
{
    const bool isAllowed = !WordFilter::Instance().HasForbiddenWord(name);
    if (!isAllowed)
    {
        TellPlayer("Stall_NameIllegal");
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
    return Name.empty() ? FillText("PetSys_StallName", {{u"{%name}", GetMainPlayer().GetName()}}) : Name;
}

void OwnStall::TellChanged()
{
    Listeners.Notify([](IStallEvent& listener) { listener.OnOwnStallChanged(); });
}

void OwnStall::Hold(bool isLookedAt)
{
    IsLookedAt = isLookedAt;
    LockThings();
}

// What somebody else holds now is tried again with the next change in the bag. A lock tells others, who may change the
// stall.
void OwnStall::LockThings()
{
    const bool isHeld = IsLookedAt || IsOn || IsAsking;
    for (int32_t cell = 0; cell < StallData::CellCount; ++cell)
    {
        ThingLock& lock = Locks[size_t(cell)];
        const StallEntry* entry = Data.Get(cell);
        if (!entry || !isHeld)
        {
            lock = {};
        }
        else if (const auto place = ThingContainers::Instance().FindPlace(entry->Number); place && !lock)
        {
            lock = ThingLock(*place, ThingLockState::StallSale);
        }
    }
}

// What he has used up, moved out of the bag or bound to himself is no longer for sale. Of an open stall, the server
// counts what is left.
void OwnStall::OnThingsChanged()
{
    for (int32_t cell = 0; cell < StallData::CellCount; ++cell)
    {
        StallEntry* entry = Data.Get(cell);
        const Thing* thing = entry ? FindThing(*entry) : nullptr;
        if (!thing || thing->GetHead().IsBound)
        {
            Data.Remove(cell);
            continue;
        }
        entry->Number = thing->GetNumber();
        entry->Sample = Copy(*thing);
        entry->Count = IsOn ? entry->Count : std::min(entry->Count, thing->GetCount());
    }
    LockThings();
    TellChanged();
}

bool OwnStall::CanPut(const ThingPlace& place, int32_t cell) const
{
    const Thing* thing = place.Container == ContainerType::NormalBag ? FindThing(place) : nullptr;
    if (!thing || IsAsking || cell < 0 || cell >= StallData::CellCount)
    {
        return false;
    }
    const char* refusal = thing->IsLocked()          ? "StallTip_142"
                          : thing->GetHead().IsBound ? "StallTip_143"
                          : IsOn && Data.Get(cell)   ? "Stall_CellTaken"
                                                     : nullptr;
    if (refusal)
    {
        TellPlayer(refusal);
    }
    return !refusal;
}

bool OwnStall::IsPossible(const ThingPlace& place, const Offer& offer) const
{
    const Thing* thing = FindThing(place);
    return thing && offer.Count != 0 && offer.Count <= thing->GetCount() && offer.Price != 0 &&
           offer.Price <= CurrencyManager::MostMoney;
}

void OwnStall::Put(const ThingPlace& place, int32_t cell, const Offer& offer)
{
    if (!CanPut(place, cell) || !IsPossible(place, offer))
    {
        return;
    }
    const Thing& thing = *FindThing(place);
    StallEntry entry = {
        .Price = offer.Price, .Count = uint16_t(offer.Count), .Number = thing.GetNumber(), .Sample = Copy(thing)};
    if (!IsOn)
    {
        Locks[size_t(cell)] = {};
        Data.Put(cell, std::move(entry));
        LockThings();
        TellChanged();
        return;
    }
    AskedCell = cell;
    Asked = std::move(entry);
    AskedThing = ThingLock(place, ThingLockState::StallSale);
    SendRecord(23104, ThingKind, uint8_t(cell), uint16_t(offer.Count), uint32_t(place.Slot), offer.Price);
    Await();
}

const StallEntry* OwnStall::Find(int32_t cell, uint64_t number) const
{
    const StallEntry* entry = Data.Get(cell);
    return entry && entry->Number == number && !IsAsking ? entry : nullptr;
}

void OwnStall::ChangeOffer(int32_t cell, uint64_t number, const Offer& offer)
{
    const StallEntry* entry = Find(cell, number);
    const auto place = ThingContainers::Instance().FindPlace(number);
    if (!entry || !place || !IsPossible(*place, offer))
    {
        return;
    }
    StallEntry changed = *entry;
    changed.Price = offer.Price;
    changed.Count = uint16_t(offer.Count);
    if (!IsOn)
    {
        Data.Put(cell, std::move(changed));
        TellChanged();
        return;
    }
    AskedCell = cell;
    Asked = std::move(changed);
    SendRecord(23108, uint16_t(offer.Count), Gap{2}, offer.Price, Gap{4}, Asked.Id);
    Await();
}

void OwnStall::Remove(int32_t cell, uint64_t number)
{
    const StallEntry* entry = Find(cell, number);
    if (entry && IsOn)
    {
        SendRecord(23106, Gap{4}, entry->Id);
        Await();
    }
    else if (entry)
    {
        Data.Remove(cell);
        LockThings();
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
    LockThings();
    MessageRecord request(23100);
    request.WriteText16(name.empty() ? GetName() : name, StallNameField);
    const size_t countPlace = request.GetSize();
    request.WriteZeros(4);
    uint8_t count = 0;
    for (int32_t cell = 0; cell < StallData::CellCount; ++cell)
    {
        const StallEntry* entry = Data.Get(cell);
        const std::optional<ThingPlace> place = Locks[size_t(cell)].GetPlace();
        if (entry && !place)
        {
            TellPlayer("StallTip_142");
            return;
        }
        if (entry)
        {
            ++count;
            request.Write(ThingKind);
            request.Write(uint8_t(cell));
            request.Write(entry->Count);
            request.Write(uint32_t(place->Slot));
            request.Write(entry->Price);
        }
    }
    request.Overwrite(countPlace, count);
    SendRecord(std::move(request));
    Await();
}

void OwnStall::Close()
{
    if (IsOn && !IsAsking)
    {
        SendRecord(23102);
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
        MessageRecord request(23110);
        request.WriteText16(name.empty() ? GetName() : name, StallNameField);
        SendRecord(std::move(request));
        Await();
        return;
    }
    Name = name;
    TellChanged();
}

void OwnStall::Await()
{
    IsAsking = true;
    TimerManager::Instance().AddTimer(this, 0, LongestAnswer, false, 0);
    TellChanged();
}

void OwnStall::StopWaiting()
{
    IsAsking = false;
    TimerManager::Instance().RemoveTimers(this);
    AskedThing = {};
}

void OwnStall::OnTimer(int32_t, uintptr_t)
{
    StopWaiting();
    LockThings();
    TellChanged();
}

// The stall has it now as the server says. False when the player has typed something else.
bool OwnStall::Adopt(const OwnStallEntry& told, const StallEntry* typed)
{
    const Thing* thing = FindThing({ContainerType::NormalBag, int32_t(told.Slot)});
    if (!thing || told.Cell >= StallData::CellCount)
    {
        return false;
    }
    const StallEntry entry = {told.Id, told.Price, told.Count, thing->GetNumber(), Copy(*thing)};
    const bool isAsTyped = IsAsTyped(typed, entry);
    Data.Put(told.Cell, entry);
    return isAsTyped;
}

void OwnStall::Distrust()
{
    TellPlayer("Stall_NotAsTyped");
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
        LockThings();
        TellChanged();
        return;
    }
    const StallData typed = Data;
    Data.Clear();
    bool isAsTyped = true;
    for (const OwnStallEntry& entry : opened.Entries)
    {
        isAsTyped = (!entry.IsThing || Adopt(entry, typed.Get(entry.Cell))) && isAsTyped;
    }
    Name = opened.Name;
    Begin(opened.Place);
    if (!isAsTyped)
    {
        Distrust();
    }
}

void OwnStall::Begin(const glm::vec2& place)
{
    IsOn = true;
    Locks = {};
    LockThings();
    Player& player = GetMainPlayer();
    ObjectWalk::Instance().StopWalk(player);
    player.SetPosition({place.x, player.GetPosition().y, place.y});
    ShowAtStall(player, true);
    BehaviorMutexRegistry::Instance().GetList(GuardedAction::FollowTeam).Add(Key);
    Listeners.Notify([&](IStallEvent& listener) { listener.OnStallNamed(player.GetId()); });
    TellChanged();
}

// What is left lies there for the next time.
void OwnStall::End()
{
    StopWaiting();
    const bool wasOpen = std::exchange(IsOn, false);
    LockThings();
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

void OwnStall::OnPut(const StallThingPut& put)
{
    StopWaiting();
    if (put.IsDone && IsOn)
    {
        const bool isAsTyped = Adopt(put.Entry, put.Entry.Cell == AskedCell ? &Asked : nullptr);
        LockThings();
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
        Data.Remove(Data.Find(taken.Id));
        LockThings();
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
        const StallEntry typed = cell == AskedCell ? Asked : *entry;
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
        Data.AddSale({entry->Sample->GetName(), entry->Count, entry->Price, TimeTools::Now()});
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
    TellPlayer("Stall_Sold", {{u"{%name}", entry->Sample->GetName()}, {u"{%num}", Format(u"%u", purchase.Count)}});
    Data.TakeAway(cell, purchase.Count);
    LockThings();
    TellChanged();
}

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
