#include "logic/thing/ThingContainers.h"

#include "core/message/MessageRecord.h"
#include "core/message/NetClient.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "logic/thing/ContainerRecords.h"

#include <algorithm>

using enum ThingResult;

namespace
{
constexpr int32_t WornSlots = 13;

MessageRecord BeginRequest(uint16_t identifier, const ThingPlace& from)
{
    MessageRecord request(identifier);
    request.Write(uint8_t()); // how it went
    request.Write(from.Container);
    request.Write(uint8_t(from.Slot));
    return request;
}

void SendMove(uint16_t identifier, const ThingPlace& from, const ThingPlace& to)
{
    MessageRecord request = BeginRequest(identifier, from);
    request.Write(uint8_t(to.Slot));
    NetClient::Instance().Send(request.Finish());
}
}

ThingContainers::ThingContainers()
{
    for (const auto& [type, slots] :
         {std::pair(ContainerType::NormalBag, 60), {ContainerType::QuestBag, 20}, {ContainerType::Worn, WornSlots}})
    {
        Containers.try_emplace(type, type, slots);
    }
}

void ThingContainers::SetUp()
{
    Receive(&ThingContainers::OnAdded);
    Receive(&ThingContainers::OnRemoved);
    Receive(&ThingContainers::OnMoved);
    Receive(&ThingContainers::OnExchanged);
    Receive(&ThingContainers::OnSplit);
    Receive(&ThingContainers::OnMerged);
    Receive(&ThingContainers::OnCapacity);
    Receive(&ThingContainers::OnRenewed);
    Receive(&ThingContainers::OnContent);
    Receive(&ThingContainers::OnTidied);
    Receive(&ThingContainers::OnTimeRenewed);
    Find(ContainerType::Worn)->SetSlotCount(WornSlots);
}

void ThingContainers::Release()
{
    for (auto& [type, container] : Containers)
    {
        container.SetSlotCount(0);
    }
}

ThingContainer* ThingContainers::Find(ContainerType type)
{
    return FindMapValue(Containers, type);
}

Thing* ThingContainers::Find(const ThingPlace& place)
{
    ThingContainer* container = Find(place.Container);
    return container ? container->GetThing(place.Slot) : nullptr;
}

const ThingContainer& ThingContainers::Get(ContainerType type) const
{
    static const ThingContainer none(ContainerType::None, 0);
    const ThingContainer* container = FindMapValue(Containers, type);
    return container ? *container : none;
}

std::optional<ThingPlace> ThingContainers::FindPlace(uint64_t number) const
{
    for (const auto& [type, container] : Containers)
    {
        for (int32_t slot = 0; slot < container.GetSlotCount(); ++slot)
        {
            const Thing* thing = container.GetThing(slot);
            if (thing && thing->GetNumber() == number)
            {
                return ThingPlace{type, slot};
            }
        }
    }
    return {};
}

bool ThingContainers::SetThingState(const ThingPlace& place, ThingLockState state)
{
    Thing* thing = Find(place);
    if (thing && std::exchange(thing->Lock, state) != state)
    {
        Listeners.Notify([&](IContainerEvent& listener)
                         { listener.OnLockChanged(place, state != ThingLockState::Free); });
    }
    return thing != nullptr;
}

void ThingContainers::Free(const ThingPlace& place, ThingLockState state)
{
    const Thing* thing = Find(place);
    if (thing && thing->GetLockState() == state)
    {
        SetThingState(place, ThingLockState::Free);
    }
}

// All of them or none.
template <typename... Places>
ThingResult ThingContainers::Lock(ThingLockState state, const Places&... places)
{
    if ((!Find(places) || ...))
    {
        return Impossible;
    }
    if ((Find(places)->IsLocked() || ...))
    {
        return Locked;
    }
    (SetThingState(places, state), ...);
    return Sent;
}

ThingResult ThingContainers::RequestMove(const ThingPlace& from, const ThingPlace& to)
{
    const Thing *thing = Find(from), *other = Find(to);
    if (!thing || from == to || from.Container != to.Container || to.Slot >= Get(to.Container).GetSlotCount())
    {
        return Impossible;
    }
    const bool merges = other && IsSameItemStack(*thing, *other);
    if (merges && !thing->IsLocked() && !other->IsLocked() && other->GetCount() >= other->GetMaxStack())
    {
        return Impossible;
    }
    const ThingResult result = !other   ? Lock(ThingLockState::Move, from)
                               : merges ? Lock(ThingLockState::Merge, from, to)
                                        : Lock(ThingLockState::Exchange, from, to);
    if (result == Sent)
    {
        SendMove(!other   ? ThingMoved::Identifier
                 : merges ? ThingsMerged::Identifier
                          : ThingsExchanged::Identifier,
                 from, to);
    }
    return result;
}

ThingResult ThingContainers::RequestSplit(const ThingPlace& from, const ThingPlace& to, uint32_t count)
{
    constexpr uint32_t most = UINT8_MAX; // that fits the record
    const Thing* thing = Find(from);
    if (!thing || from.Container != to.Container || to.Slot < 0 || to.Slot >= Get(to.Container).GetSlotCount())
    {
        return Impossible;
    }
    if (Find(to))
    {
        return Occupied;
    }
    if (thing->IsLocked())
    {
        return Locked;
    }
    if (!thing->AsItem())
    {
        return NotAnItem;
    }
    if (count == 0 || count >= thing->GetCount() || count > most)
    {
        return WrongCount;
    }
    SetThingState(from, ThingLockState::Split);
    MessageRecord request(21504);
    request.Write(from.Container);
    request.Write(uint8_t(from.Slot));
    request.Write(uint8_t(to.Slot));
    request.Write(uint8_t(count));
    NetClient::Instance().Send(request.Finish());
    return Sent;
}

ThingResult ThingContainers::RequestDestroy(const ThingPlace& place)
{
    const Thing* thing = Find(place);
    if (thing && !thing->IsLocked() && !thing->GetAttributes().Destroy)
    {
        TellPlayer("CannotDestroyThing");
        return CannotDestroy;
    }
    const ThingResult result = Lock(ThingLockState::Destroy, place);
    if (result == Sent)
    {
        NetClient::Instance().Send(BeginRequest(ThingRemoved::Identifier, place).Finish());
    }
    return result;
}

ThingResult ThingContainers::RequestTidy(ContainerType type)
{
    const ThingContainer& container = Get(type);
    std::vector<ThingPlace> things;
    for (int32_t slot = 0; slot < container.GetSlotCount(); ++slot)
    {
        const Thing* thing = container.GetThing(slot);
        if (thing && thing->IsLocked())
        {
            return Locked;
        }
        if (thing)
        {
            things.push_back({type, slot});
        }
    }
    std::ranges::for_each(things, [this](const ThingPlace& place) { SetThingState(place, ThingLockState::Tidy); });
    NetClient::Instance().Send(BeginRequest(ContainerTidied::Identifier, {type, 0}).Finish());
    return Sent;
}

void ThingContainers::TellChanged(const ThingPlace& place)
{
    Listeners.Notify([&](IContainerEvent& listener) { listener.OnSlotChanged(place); });
}

// An unknown thing leaves its slot empty: the player shall not lose sight of all the others for it.
bool ThingContainers::Put(const ThingPlace& place, const ThingRecord& record)
{
    ThingContainer* container = Find(place.Container);
    std::unique_ptr<Thing> thing = container ? Thing::Create(record) : nullptr;
    const bool isPut = thing && container->PutThing(place.Slot, thing);
    if (!isPut && container && record.index() != 0)
    {
        LogSys("container %d cannot show what lies in its slot %d", int(place.Container), place.Slot);
    }
    return isPut;
}

void ThingContainers::OnAdded(const ThingAdded& added)
{
    if (Put(added.Place, added.Thing))
    {
        TellChanged(added.Place);
    }
}

void ThingContainers::Renew(const ThingPlace& place, const ThingRecord& record)
{
    Thing* thing = Find(place);
    if (thing && thing->Renew(record))
    {
        TellChanged(place);
    }
}

void ThingContainers::OnRenewed(const ThingRenewed& renewed)
{
    Renew(renewed.Place, renewed.Thing);
}

void ThingContainers::OnTimeRenewed(const ThingTimeRenewed& renewed)
{
    if (const Thing* thing = Find(renewed.Place))
    {
        ThingRecord record = thing->GetRecord();
        std::visit(
            [&](auto& each)
            {
                if constexpr (requires { each.ExpiredTime; })
                {
                    each.ExpiredTime = renewed.ExpiredTime;
                }
            },
            record);
        Renew(renewed.Place, record);
    }
}

void ThingContainers::OnRemoved(const ThingRemoved& removed)
{
    ThingContainer* container = Find(removed.Place.Container);
    if (removed.IsRefused)
    {
        Free(removed.Place, ThingLockState::Destroy);
    }
    else if (container && container->RemoveThing(removed.Place.Slot))
    {
        TellChanged(removed.Place);
    }
}

void ThingContainers::Swap(const ThingPlace& from, const ThingPlace& to)
{
    ThingContainer* container = Find(from.Container);
    if (container && container->SwapThings(from.Slot, to.Slot))
    {
        TellChanged(from);
        TellChanged(to);
    }
}

void ThingContainers::OnMoved(const ThingMoved& moved)
{
    Free(moved.From, ThingLockState::Move);
    if (!moved.IsRefused && !Find(moved.To))
    {
        Swap(moved.From, moved.To);
    }
}

void ThingContainers::OnExchanged(const ThingsExchanged& exchanged)
{
    Free(exchanged.From, ThingLockState::Exchange);
    Free(exchanged.To, ThingLockState::Exchange);
    if (!exchanged.IsRefused && Find(exchanged.To))
    {
        Swap(exchanged.From, exchanged.To);
    }
}

// 0 is the end of the stack.
void ThingContainers::SetCount(const ThingPlace& place, uint16_t count)
{
    const Thing* thing = Find(place);
    if (!thing || !thing->AsItem())
    {
        return;
    }
    if (count == 0)
    {
        Find(place.Container)->RemoveThing(place.Slot);
        TellChanged(place);
        return;
    }
    ItemRecord record = thing->AsItem()->GetHead();
    record.Count = count;
    Renew(place, record);
}

void ThingContainers::OnMerged(const ThingsMerged& merged)
{
    Free(merged.From, ThingLockState::Merge);
    Free(merged.To, ThingLockState::Merge);
    if (!merged.IsRefused)
    {
        SetCount(merged.From, merged.FromCount);
        SetCount(merged.To, merged.ToCount);
    }
}

void ThingContainers::OnSplit(const ThingSplit& split)
{
    Free(split.From, ThingLockState::Split);
    const Thing* thing = Find(split.From);
    if (split.IsRefused || !thing || !thing->AsItem() || split.Count == 0 || split.Count >= thing->GetCount())
    {
        return;
    }
    ItemRecord taken = thing->AsItem()->GetHead();
    const auto left = uint16_t(taken.Count - split.Count);
    taken.Count = split.Count;
    taken.Guid = split.Guid;
    if (Put(split.To, taken))
    {
        SetCount(split.From, left);
        TellChanged(split.To);
    }
}

void ThingContainers::OnTidied(const ContainerTidied& tidied)
{
    for (int32_t slot = 0; tidied.IsRefused && slot < Get(tidied.Container).GetSlotCount(); ++slot)
    {
        Free({tidied.Container, slot}, ThingLockState::Tidy);
    }
}

void ThingContainers::OnCapacity(const ContainerCapacity& capacity)
{
    ThingContainer* container = Find(capacity.Container);
    const int32_t before = container ? container->GetSlotCount() : 0;
    if (capacity.Container == ContainerType::Worn || !container || !container->SetSlotCount(capacity.Slots))
    {
        return;
    }
    Listeners.Notify([&](IContainerEvent& listener) { listener.OnCapacityChanged(capacity.Container); });
    for (int32_t slot = capacity.Slots; slot < before; ++slot)
    {
        TellChanged({capacity.Container, slot});
    }
}

void ThingContainers::OnContent(const ContainerContent& content)
{
    ThingContainer* container = Find(content.Container);
    if (!container)
    {
        return;
    }
    if (!content.IsPart)
    {
        container->Clear();
    }
    for (size_t i = 0; i < content.Things.size(); ++i)
    {
        const ThingPlace place = {content.Container, int32_t(content.First + i)};
        container->RemoveThing(place.Slot);
        Put(place, content.Things[i]);
    }
    for (int32_t slot = 0; slot < Get(content.Container).GetSlotCount(); ++slot)
    {
        TellChanged({content.Container, slot});
    }
}

ThingLock::ThingLock(const ThingPlace& place, ThingLockState state) : State(state)
{
    ThingContainers& containers = ThingContainers::Instance();
    const class Thing* thing = containers.FindThing(place);
    if (thing && !thing->IsLocked())
    {
        Thing = thing->GetNumber();
        containers.SetThingState(place, state);
    }
}

ThingLock& ThingLock::operator=(ThingLock&& other) noexcept
{
    std::swap(Thing, other.Thing);
    std::swap(State, other.State);
    return *this;
}

ThingLock::~ThingLock()
{
    if (const std::optional<ThingPlace> place = GetPlace())
    {
        ThingContainers::Instance().SetThingState(*place, ThingLockState::Free);
    }
}

std::optional<ThingPlace> ThingLock::GetPlace() const
{
    if (Thing == 0 || !ThingContainers::Exists())
    {
        return {};
    }
    const std::optional<ThingPlace> place = ThingContainers::Instance().FindPlace(Thing);
    return place && FindThing(*place)->GetLockState() == State ? place : std::nullopt;
}
