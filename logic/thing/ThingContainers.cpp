/*
 * Holds what the player carries, wears and stores, and brings it in line with the answers of the
 * server. A request checks the places, locks the things in them, reserves the empty targets and
 * sends a record; the contents change only when a message arrives. Moves, exchanges, merges and
 * splits also leave a wish, which Settle matches with the answer before the handler acts. Changes
 * gather in two sets until Tell passes them to the listeners, so a handler calls it last.
 * ThingLock holds one thing by its number and frees it when it is destroyed.
 */
#include "logic/thing/ThingContainers.h"

#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "platform/Clock.h"

#include <algorithm>

using enum ThingResult;

namespace
{
constexpr int32_t WornSlots = 13;

// Whether the state ends with an answer of the server. Others last as long as somebody needs the thing.
bool IsForAnswer(ThingLockState state)
{
    // This leans on the order of the enumerators: where a new state stands among them decides
    // whether SlowTick frees it after a time.
    return (state != ThingLockState::Free && state <= ThingLockState::Transfer) || state == ThingLockState::Sale ||
           state == ThingLockState::Mend || state >= ThingLockState::TreasureBox;
}

// All that he wears comes at once, and is equipment.
bool IsWornWhole(const ContainerContent& content)
{
    // An empty slot comes as std::monostate and passes the test, so somebody who wears two pieces
    // still has 13 entries.
    return content.Things.size() == WornSlots &&
           std::ranges::none_of(content.Things,
                                [](const ThingRecord& thing) { return std::holds_alternative<ItemRecord>(thing); });
}
}

ThingContainers::ThingContainers()
{
    for (const auto& [type, slots] : {std::pair(ContainerType::NormalBag, 60),
                                      {ContainerType::QuestBag, 20},
                                      {ContainerType::NormalStorage, 80},
                                      {ContainerType::RewardStorage, 20},
                                      {ContainerType::Worn, WornSlots}})
    {
        // The first type is the key, the rest goes to the constructor of the container. Each one
        // starts with no open slots.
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
    // OnCapacity ignores this container, so its slots are opened here.
    Find(ContainerType::Worn)->SetSlotCount(WornSlots);
}

void ThingContainers::SlowTick()
{
    const uint64_t now = Clock::Milliseconds();
    for (const auto& [type, container] : Containers)
    {
        container.ForEachThing(
            [&](const ThingPlace& place, const Thing& thing)
            {
                // Unlock changes only the lock and the sets beside the containers, never the
                // slots, so it can be called during this walk.
                if (IsForAnswer(thing.Lock) && now - thing.LockTime >= LongestAnswer)
                {
                    Unlock(place, thing.Lock);
                }
            });
    }
    // Reserved slots run out like locks, or a lost answer would block them. Wishes stay, so a late
    // answer still finds its own in Settle.
    std::erase_if(Awaited, [&](const auto& each) { return now - each.second.Since >= LongestAnswer; });
    Tell();
}

void ThingContainers::Release()
{
    Keeper = 0;
    Wishes.clear();
    Settled.reset();
    Awaited.clear();
    for (auto& [type, container] : Containers)
    {
        // The new container destroys the things in all slots, open or not. It has the same size,
        // but no slot of it is open.
        container = ThingContainer(type, container.GetMaxSlots());
    }
}

ThingContainer* ThingContainers::Find(ContainerType type)
{
    return FindMapValue(Containers, type);
}

Thing* ThingContainers::Find(const ThingPlace& place)
{
    ThingContainer* container = Find(place.Container);
    return container ? container->FindThing(place.Slot) : nullptr;
}

const ThingContainer& ThingContainers::Get(ContainerType type) const
{
    // An unknown type gets a container without slots, so callers need no test for null:
    // FindFreeSlot, for one, ends at once with -1.
    static const ThingContainer none(ContainerType::None, 0);
    const ThingContainer* container = FindMapValue(Containers, type);
    return container ? *container : none;
}

std::optional<ThingPlace> ThingContainers::FindPlace(uint64_t number) const
{
    // Only open slots are searched, and a thing is known by its number wherever it has been moved.
    // Nothing comes back when it is gone.
    std::optional<ThingPlace> found;
    for (const auto& [type, container] : Containers)
    {
        container.ForEachThing(
            [&](const ThingPlace& place, const Thing& thing)
            {
                if (thing.GetNumber() == number)
                {
                    found = place;
                }
            });
    }
    return found;
}

bool ThingContainers::IsFree(const ThingPlace& place) const
{
    return Get(place.Container).IsSlotEmpty(place.Slot) && !Awaited.contains(place);
}

int32_t ThingContainers::FindFreeSlot(ContainerType type) const
{
    // With three open slots, a thing in 0 and something on its way to 1, the answer is 2. If 2 is
    // taken as well, the count reaches 3 and the answer is -1.
    int32_t slot = 0;
    while (slot < Get(type).GetSlotCount() && !IsFree({type, slot}))
    {
        ++slot;
    }
    return slot < Get(type).GetSlotCount() ? slot : -1;
}

void ThingContainers::Lock(const ThingPlace& place, ThingLockState state)
{
    Thing* thing = Find(place);
    // Setting the state that it already has keeps the old LockTime and tells nobody, so repeated
    // calls do not prolong the wait for an answer.
    if (thing && std::exchange(thing->Lock, state) != state)
    {
        thing->LockTime = Clock::Milliseconds();
        ChangedLocks.insert(place);
    }
}

void ThingContainers::Unlock(const ThingPlace& place, ThingLockState state)
{
    // The reservation goes in any case, the lock only if it is still the one that the caller
    // means. An answer about a move thus cannot free a thing that is locked for a sale by now.
    Awaited.erase(place);
    const Thing* thing = Find(place);
    if (thing && thing->GetLockState() == state)
    {
        Lock(place, ThingLockState::Free);
    }
}

// The slot has another content. A thing that was to go from there to an empty slot has arrived, or the server has put
// it into a stack: nothing is on its way to that slot any more.
void ThingContainers::NoteChange(const ThingPlace& place)
{
    ChangedSlots.insert(place);
    // The key is the target and From the source. While a thing goes from slot 3 to 7, the entry
    // for 7 has From 3, and a change in slot 3 drops it.
    std::erase_if(Awaited, [&](const auto& each) { return each.second.From == place; });
}

bool ThingContainers::SetThingState(const ThingPlace& place, ThingLockState state)
{
    Lock(place, state);
    Tell();
    return FindThing(place) != nullptr;
}

void ThingContainers::Free(const ThingPlace& place, ThingLockState state)
{
    Unlock(place, state);
    Tell();
}

void ThingContainers::Tell()
{
    // Both sets are emptied before anybody is called, so a listener that changes something can
    // cause another Tell without disturbing these loops or hearing the same places again. Being
    // sets, they name a place once, however often it has changed.
    const std::set<ThingPlace> locks = std::exchange(ChangedLocks, {}), slots = std::exchange(ChangedSlots, {});
    for (const ThingPlace& place : locks)
    {
        Listeners.Notify(
            [&](IContainerEvent& listener)
            {
                const Thing* thing = FindThing(place);
                listener.OnLockChanged(place, thing && thing->IsLocked());
            });
    }
    for (const ThingPlace& place : slots)
    {
        Listeners.Notify([&](IContainerEvent& listener) { listener.OnSlotChanged(place); });
    }
    if (!slots.empty())
    {
        Listeners.Notify([](IContainerEvent& listener) { listener.OnThingsChanged(); });
    }
}

bool ThingContainers::AskFor(std::span<const std::byte> wish, ThingLockState state,
                             const std::vector<ThingPlace>& places)
{
    const auto isHeld = [this](const ThingPlace& place)
    {
        const Thing* thing = FindThing(place);
        return thing && thing->IsLocked();
    };
    // All places are tested before the first is locked, so a refusal leaves nothing behind and
    // sends nothing.
    if (std::ranges::any_of(places, isHeld))
    {
        return false;
    }
    const auto from = std::ranges::find_if(places, [this](const ThingPlace& place) { return FindThing(place); });
    for (const ThingPlace& place : places)
    {
        if (FindThing(place))
        {
            Lock(place, state);
        }
        else
        {
            // For a move from slot 3 to the empty slot 7, slot 3 gets the lock and 7 is reserved
            // with 3 as its source. If no place holds a thing, each one is its own source.
            Awaited[place] = {from == places.end() ? place : *from, Clock::Milliseconds()};
        }
    }
    SendBytes(wish);
    Tell();
    return true;
}

template <typename Answer, typename Request>
ThingResult ThingContainers::Ask(Request request, ThingLockState state)
{
    // A copy, because the request is moved away below and the wish still needs its places. The
    // wish is kept only for what was really sent.
    const ThingWay way = request.Way;
    request.Keeper = GetKeeper(way.From.Container);
    const bool isSent = Ask(std::move(request), state, {way.From, way.To});
    if (isSent)
    {
        Wishes.push_back({Answer::Identifier, state, way});
    }
    return isSent ? Sent : Locked;
}

ThingResult ThingContainers::RequestMove(const ThingPlace& from, const ThingPlace& to)
{
    const Thing *thing = FindThing(from), *other = FindThing(to);
    const bool isSlot = other || Get(to.Container).IsSlotEmpty(to.Slot);
    if (!thing || !isSlot || from == to || from.Container != to.Container || !CanArrange(from.Container))
    {
        return Impossible;
    }
    if (!other)
    {
        return Ask<ThingMoved>(MoveRequest{{from, to}}, ThingLockState::Move);
    }
    if (!IsSameItemStack(*thing, *other))
    {
        return Ask<ThingsExchanged>(ExchangeRequest{{from, to}}, ThingLockState::Exchange);
    }
    // Of two free stacks, 5 on 18 of at most 20 is a merge, and 5 on a full 20 is impossible. A
    // locked stack is not judged here but left to Ask, whose refusal is Locked.
    const bool isFull = !thing->IsLocked() && !other->IsLocked() && other->GetCount() >= other->GetMaxStack();
    return isFull ? Impossible : Ask<ThingsMerged>(MergeRequest{{from, to}}, ThingLockState::Merge);
}

ThingResult ThingContainers::RequestSplit(const ThingPlace& from, const ThingPlace& to, uint32_t count)
{
    constexpr uint32_t most = UINT8_MAX; // that fits the record
    const Thing* thing = FindThing(from);
    if (FindThing(to))
    {
        return Occupied;
    }
    if (!thing || from.Container != to.Container || !CanArrange(from.Container) ||
        !Get(to.Container).IsSlotEmpty(to.Slot))
    {
        return Impossible;
    }
    if (thing->IsLocked())
    {
        return Locked;
    }
    if (!thing->AsItem())
    {
        return NotAnItem;
    }
    // At least one has to stay behind: a stack of 10 gives 1 to 9, and one of 300 gives at most
    // 255. The cast below therefore loses nothing.
    if (count == 0 || count >= thing->GetCount() || count > most)
    {
        return WrongCount;
    }
    return Ask<ThingSplit>(SplitRequest{{from, to}, uint8_t(count)}, ThingLockState::Split);
}

ThingResult ThingContainers::RequestDestroy(const ThingPlace& place)
{
    const Thing* thing = FindThing(place);
    if (!thing || !CanArrange(place.Container))
    {
        return Impossible;
    }
    // A locked thing skips this test, so the player gets no message about it and the caller learns
    // of the lock from the request below.
    if (!thing->IsLocked() && !thing->GetAttributes().Destroy)
    {
        TellPlayer("CannotDestroyThing");
        return CannotDestroy;
    }
    return Ask(DestroyRequest{place, GetKeeper(place.Container)}, ThingLockState::Destroy, {place}) ? Sent : Locked;
}

ThingResult ThingContainers::RequestTidy(ContainerType type)
{
    // Each thing in an open slot is named, so a single locked one stops the whole request.
    std::vector<ThingPlace> places;
    Get(type).ForEachThing([&](const ThingPlace& place, const Thing&) { places.push_back(place); });
    if (places.empty() || !CanArrange(type))
    {
        return Impossible;
    }
    return Ask(TidyRequest{type, GetKeeper(type)}, ThingLockState::Tidy, places) ? Sent : Locked;
}

// Whether it has happened now. The server may also arrange things by itself. But an answer that comes twice would undo
// what the first has done, or do it to what lies there by now.
template <typename Answer>
bool ThingContainers::Settle(const Answer& answer)
{
    const auto isMeant = [&](const Wish& wish) { return wish.Answer == Answer::Identifier && wish.Way == answer.Way; };
    const auto found = std::ranges::find_if(Wishes, isMeant);
    const uint64_t now = Clock::Milliseconds();
    if (found == Wishes.end())
    {
        // Only the last settled wish is remembered, and only for LongestAnswer. An exchange of 3
        // and 5 that is told twice would otherwise swap them back. What matches neither a wish nor
        // this one is a change by the server itself and counts unless it is refused.
        const bool isRepeated = Settled && isMeant(Settled->first) && now - Settled->second < LongestAnswer;
        return !isRepeated && !answer.IsRefused;
    }
    // The target either has a thing with the same lock or is reserved while empty; Unlock clears
    // both. This happens for a refusal too.
    Unlock(found->Way.From, found->State);
    Unlock(found->Way.To, found->State);
    // The wish is copied first, as erasing it makes the iterator invalid.
    Settled = {*found, now};
    Wishes.erase(found);
    return !answer.IsRefused;
}

// False, and the slot is empty, for what cannot lie there and for an unknown thing: the player shall not lose sight of
// all the others for it.
bool ThingContainers::Put(const ThingPlace& place, const ThingRecord& record)
{
    // A record that gives no thing ends as a null pointer, which PutThing refuses. It also refuses
    // a slot that is taken, so whoever replaces something has to remove it first.
    ThingContainer* container = Find(place.Container);
    std::unique_ptr<Thing> thing = container ? Thing::Create(record) : nullptr;
    const bool isPut = container && container->PutThing(place.Slot, thing);
    if (isPut)
    {
        Awaited.erase(place);
        NoteChange(place);
    }
    return isPut;
}

void ThingContainers::Remove(const ThingPlace& place)
{
    ThingContainer* container = Find(place.Container);
    // The returned pointer is dropped at once, which destroys the thing; pointers to it must not
    // be used afterwards. An empty slot counts as no change.
    if (container && container->RemoveThing(place.Slot))
    {
        NoteChange(place);
    }
}

void ThingContainers::Renew(const ThingPlace& place, const ThingRecord& record)
{
    Thing* thing = Find(place);
    if (thing && thing->Renew(record))
    {
        NoteChange(place);
    }
}

// 0 is the end of the stack.
void ThingContainers::SetCount(const ThingPlace& place, uint16_t count)
{
    const Thing* thing = Find(place);
    const Item* item = thing ? thing->AsItem() : nullptr;
    if (count == 0)
    {
        Remove(place);
    }
    else if (item)
    {
        // Only the count differs in this copy, so the stack keeps everything else. Equipment has
        // no count and is left alone.
        ItemRecord record = item->GetHead();
        record.Count = count;
        Renew(place, record);
    }
}

void ThingContainers::Swap(const ThingPlace& from, const ThingPlace& to)
{
    ThingContainer* container = Find(from.Container);
    // The target may be empty, so a move and an exchange both end here.
    if (container && container->SwapThings(from.Slot, to.Slot))
    {
        ChangedSlots.insert({from, to});
    }
}

void ThingContainers::Split(const ThingSplit& split)
{
    const Thing* thing = Find(split.Way.From);
    const Item* item = thing ? thing->AsItem() : nullptr;
    if (!item || split.Count == 0 || split.Count >= item->GetCount())
    {
        return;
    }
    ItemRecord taken = item->GetHead();
    const auto left = uint16_t(taken.Count - split.Count);
    taken.Count = split.Count;
    taken.Guid = split.Guid;
    // Of 20 with 5 taken, the new stack gets 5 and the old one keeps 15. The old one shrinks only
    // after the new one has its place, so a failure loses nothing.
    if (Put(split.Way.To, taken))
    {
        SetCount(split.Way.From, left);
    }
}

void ThingContainers::OnAdded(const ThingAdded& added)
{
    if (!Put(added.Place, added.Thing) && Find(added.Place.Container))
    {
        LogSys("container %d has no place for what comes into its slot %d", int(added.Place.Container),
               added.Place.Slot);
    }
    Tell();
}

void ThingContainers::OnRenewed(const ThingRenewed& renewed)
{
    Renew(renewed.Place, renewed.Thing);
    Unlock(renewed.Place, ThingLockState::Transfer); // a stack has grown, or had no room for all of it
    Tell();
}

void ThingContainers::OnTimeRenewed(const ThingTimeRenewed& renewed)
{
    if (const Thing* thing = Find(renewed.Place))
    {
        // The time is changed in a copy of the record, and Renew then notes the change for the
        // listeners.
        ThingRecord record = thing->GetRecord();
        GetHead(record)->ExpiredTime = renewed.ExpiredTime;
        Renew(renewed.Place, record);
    }
    Tell();
}

void ThingContainers::OnRemoved(const ThingRemoved& removed)
{
    removed.IsRefused ? Unlock(removed.Place, ThingLockState::Destroy) : Remove(removed.Place);
    Tell();
}

void ThingContainers::OnMoved(const ThingMoved& moved)
{
    // Settle has to stand first: it frees the locks even if the target turns out to be taken and
    // nothing is moved.
    if (Settle(moved) && !Find(moved.Way.To))
    {
        Swap(moved.Way.From, moved.Way.To);
    }
    Tell();
}

void ThingContainers::OnExchanged(const ThingsExchanged& exchanged)
{
    if (Settle(exchanged) && Find(exchanged.Way.To))
    {
        Swap(exchanged.Way.From, exchanged.Way.To);
    }
    Tell();
}

void ThingContainers::OnMerged(const ThingsMerged& merged)
{
    if (Settle(merged))
    {
        // These are final counts, not differences. If 5 go onto 18 of at most 20, they are 3 and
        // 20; if 2 go onto 10, they are 0 and 12, and the 0 removes the first stack.
        SetCount(merged.Way.From, merged.FromCount);
        SetCount(merged.Way.To, merged.ToCount);
    }
    Tell();
}

void ThingContainers::OnSplit(const ThingSplit& split)
{
    if (Settle(split))
    {
        Split(split);
    }
    Tell();
}

void ThingContainers::OnTidied(const ContainerTidied& tidied)
{
    if (tidied.IsRefused)
    {
        Get(tidied.Container)
            .ForEachThing([this](const ThingPlace& place, const Thing&) { Unlock(place, ThingLockState::Tidy); });
    }
    Tell();
}

void ThingContainers::OnCapacity(const ContainerCapacity& capacity)
{
    ThingContainer* container = Find(capacity.Container);
    if (!container || capacity.Container == ContainerType::Worn)
    {
        return;
    }
    const int32_t before = container->GetSlotCount();
    // Going from 60 slots to 40 removes what lies in 40 to 59; when the count grows, this loop
    // does nothing.
    for (int32_t slot = capacity.Slots; slot < before; ++slot)
    {
        Remove({capacity.Container, slot});
    }
    if (container->SetSlotCount(capacity.Slots))
    {
        for (int32_t slot = before; slot < capacity.Slots; ++slot) // what they hold may have come before
        {
            NoteChange({capacity.Container, slot});
        }
        // This comes before Tell, so listeners know the new number of slots before they hear of
        // the single ones.
        Listeners.Notify([&](IContainerEvent& listener) { listener.OnCapacityChanged(capacity.Container); });
    }
    Tell();
}

void ThingContainers::OnContent(const ContainerContent& content)
{
    const ContainerType type = content.Container;
    if (!Find(type) || (type == ContainerType::Worn && !IsWornWhole(content)))
    {
        return;
    }
    // A whole content clears the closed slots too. A part touches only its own: ten entries from
    // 20 on concern the slots 20 to 29.
    for (int32_t slot = 0; slot < Get(type).GetMaxSlots() && !content.IsPart; ++slot)
    {
        Remove({type, slot});
    }
    const int32_t first = type == ContainerType::Worn ? 0 : content.First;
    size_t unknown = 0;
    for (size_t i = 0; i < content.Things.size(); ++i)
    {
        const ThingPlace place = {type, first + int32_t(i)};
        const bool isEmpty = std::holds_alternative<std::monostate>(content.Things[i]);
        Remove(place);
        unknown += !isEmpty && !Put(place, content.Things[i]);
    }
    if (unknown != 0)
    {
        LogSys("container %d cannot show %zu of its things", int(type), unknown);
    }
    Tell();
}

ThingLock::ThingLock(const ThingPlace& place, ThingLockState state) : State(state)
{
    ThingContainers& containers = ThingContainers::Instance();
    // The word class is needed because the member Thing hides the type of that name here.
    const class Thing* thing = containers.FindThing(place);
    if (thing && !thing->IsLocked())
    {
        Thing = thing->GetNumber();
        containers.SetThingState(place, state);
    }
}

ThingLock& ThingLock::operator=(ThingLock&& other) noexcept
{
    // What this lock held goes to the other one, whose destructor then frees it.
    std::swap(Thing, other.Thing);
    std::swap(State, other.State);
    if (other.Thing == Thing)
    {
        other.Thing = 0; // somebody had freed it, and it is held anew
    }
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
    // The lock may outlive the manager, and then there is nothing left to free.
    if (Thing == 0 || !ThingContainers::Exists())
    {
        return {};
    }
    const std::optional<ThingPlace> place = ThingContainers::Instance().FindPlace(Thing);
    // If the thing has been freed or has another state by now, no place is given, and the
    // destructor leaves it as it is.
    return place && FindThing(*place)->GetLockState() == State ? place : std::nullopt;
}
