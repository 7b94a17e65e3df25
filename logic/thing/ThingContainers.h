#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/ThingContainer.h"
#include "records/ContainerRecords.h"
#include "records/WriteRecord.h"

#include <map>
#include <optional>
#include <set>
#include <vector>

// What became of a wish about things. The numbers are those of texts.
enum class ThingResult : uint8_t
{
    Sent = 0,
    Locked = 1,
    Occupied = 2,
    NotAnItem = 3,
    WrongCount = 5,
    CannotStore = 7,
    CannotDestroy = 8,
    WrongBag = 10,
    UseRefused = 11,
    NoSuchThing = 12,
    Impossible = 13
};

// Hears of changes among the player's things, and may act at once: all that belongs to a change has happened.
class IContainerEvent : public virtual ListenerBase
{
public:
    // Something else lies there now, or nothing, or the same thing has changed.
    virtual void OnSlotChanged(const ThingPlace&) {}
    virtual void OnLockChanged(const ThingPlace&, bool /*locked*/) {}
    virtual void OnCapacityChanged(ContainerType) {}
    // Follows the calls for single slots, once for all that changed together.
    virtual void OnThingsChanged() {}

protected:
    ~IContainerEvent() = default;
};

// All that the player owns, slot by slot, as the server has it. What he wants to do with it is checked here first, and
// holds the things until the server has answered, or for ten seconds: then they are free again, and a later answer
// still counts.
class ThingContainers final : public GameManager, public RecordReceiver, public Singleton<ThingContainers>
{
public:
    ThingContainers();

    void SetUp() override;
    void SlowTick() override;
    void Release() override;

    void AddListener(IContainerEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IContainerEvent* listener) { Listeners.Remove(listener); }

    // One without slots when there is none of that type.
    const ThingContainer& Get(ContainerType type) const;
    const Thing* FindThing(const ThingPlace& place) const { return Get(place.Container).GetThing(place.Slot); }
    // Where the thing with that number is; nothing once it is gone.
    std::optional<ThingPlace> FindPlace(uint64_t number) const;
    // Whether it is an empty slot, and nothing is on its way there.
    bool IsFree(const ThingPlace& place) const;
    int32_t FindFreeSlot(ContainerType type) const; // -1 without any

    // False when nothing lies there.
    bool SetThingState(const ThingPlace& place, ThingLockState state);
    // Only when that is what holds it.
    void Free(const ThingPlace& place, ThingLockState state);
    // Sends a wish about what lies in these places or comes there, which holds it until somebody frees it. False, and
    // nothing happens, when something of it is held already.
    template <typename Wish>
    bool Ask(Wish wish, ThingLockState state, const std::vector<ThingPlace>& places)
    {
        return AskFor(WriteRecord(std::move(wish)), state, places);
    }

    // To an empty slot; onto another thing, it joins its stack or changes places with it.
    ThingResult RequestMove(const ThingPlace& from, const ThingPlace& to);
    // So many of a stack go to an empty slot.
    ThingResult RequestSplit(const ThingPlace& from, const ThingPlace& to, uint32_t count);
    ThingResult RequestDestroy(const ThingPlace& place);
    ThingResult RequestTidy(ContainerType type);

    // The NPC at whose storage the player is; 0 for none. Without him, nothing in a storage can be arranged.
    void SetKeeper(uint32_t npc) { Keeper = npc; }

private:
    void OnAdded(const ThingAdded& added);
    void OnRenewed(const ThingRenewed& renewed);
    void OnTimeRenewed(const ThingTimeRenewed& renewed);
    void OnRemoved(const ThingRemoved& removed);
    void OnMoved(const ThingMoved& moved);
    void OnExchanged(const ThingsExchanged& exchanged);
    void OnMerged(const ThingsMerged& merged);
    void OnSplit(const ThingSplit& split);
    void OnTidied(const ContainerTidied& tidied);
    void OnCapacity(const ContainerCapacity& capacity);
    void OnContent(const ContainerContent& content);

    // That things change their places. The server answers with the same ones.
    struct Wish
    {
        uint16_t Answer;
        ThingLockState State;
        ThingWay Way;
    };
    template <typename Answer, typename Request>
    ThingResult Ask(Request request, ThingLockState state);
    bool AskFor(std::span<const std::byte> wish, ThingLockState state, const std::vector<ThingPlace>& places);
    template <typename Answer>
    bool Settle(const Answer& answer);

    // By the player's hand, where he is now. What he wears has its places.
    bool CanArrange(ContainerType type) const { return IsBag(type) || (IsStorage(type) && Keeper != 0); }
    uint32_t GetKeeper(ContainerType type) const { return IsStorage(type) ? Keeper : 0; }

    ThingContainer* Find(ContainerType type);
    Thing* Find(const ThingPlace& place);

    // Nobody hears of these before Tell().
    void Lock(const ThingPlace& place, ThingLockState state);
    void Unlock(const ThingPlace& place, ThingLockState state);
    void NoteChange(const ThingPlace& place);
    bool Put(const ThingPlace& place, const ThingRecord& record);
    void Remove(const ThingPlace& place);
    void Renew(const ThingPlace& place, const ThingRecord& record);
    void SetCount(const ThingPlace& place, uint16_t count);
    void Swap(const ThingPlace& from, const ThingPlace& to);
    void Split(const ThingSplit& split);
    void Tell();

    std::map<ContainerType, ThingContainer> Containers;
    uint32_t Keeper = 0;
    std::vector<Wish> Wishes;                         // without an answer so far
    std::optional<std::pair<Wish, uint64_t>> Settled; // the latest one with an answer, and when it came
    struct Arrival
    {
        ThingPlace From;
        uint64_t Since;
    };
    std::map<ThingPlace, Arrival> Awaited; // by the empty slots that something is to come into
    std::set<ThingPlace> ChangedLocks, ChangedSlots;
    Register<IContainerEvent> Listeners;
};

inline const Thing* FindThing(const ThingPlace& place)
{
    return ThingContainers::Instance().FindThing(place);
}

// Holds a thing for somebody, as a window that it was put into, and frees it at the end, wherever it is then. False for
// a thing that is gone, and for one that was not free at first.
class ThingLock
{
public:
    ThingLock() = default;
    ThingLock(const ThingPlace& place, ThingLockState state);
    ThingLock(ThingLock&& other) noexcept { *this = std::move(other); }
    ThingLock& operator=(ThingLock&& other) noexcept;
    ~ThingLock();

    std::optional<ThingPlace> GetPlace() const;
    explicit operator bool() const { return GetPlace().has_value(); }

private:
    uint64_t Thing = 0; // its number; 0 for none
    ThingLockState State{};
};
