/*
 * Runs the window that services at an NPC share: from the entry in the talk, over the walk to him
 * and the opening, to things in slots and the wait for an answer. Slots maps each number to locks,
 * and dropping a lock frees its thing, which listeners may hear of at once. So the state is put
 * right before locks die, and it is looked at again afterwards. Requests are counted, while the
 * waiting that the window shows is a flag of its own.
 */
#include "logic/service/WorkService.h"

#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/bag/BagManage.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>

WorkService::WorkService(uint32_t service, std::vector<Entry> entries, ThingLockState lock, float reach)
    : Service(service), Entries(std::move(entries)), Lock(lock), Reach(reach), Visit([this] { Close(); }, reach)
{
}

void WorkService::SetUp()
{
    NPCTalkManager::Instance().AddInjector(this);
    ThingContainers::Instance().AddListener(this);
}

void WorkService::Release()
{
    // With the window marked as closed first, a Close that is called from here on does nothing.
    Window = NoWindow;
    Visit.Finish();
    Clear();
    // Answers to earlier requests now find nothing to settle.
    Unanswered = 0;
    IsAsking = false;
}

// The slots are empty before the things are free: listeners look into them at once.
void WorkService::Clear()
{
    const auto freed = std::exchange(Slots, {});
}

std::vector<NPCTalkEntry> WorkService::GetTalkEntries(uint32_t, uint32_t services)
{
    std::vector<NPCTalkEntry> offered;
    if (services & Service)
    {
        for (const Entry& entry : Entries)
        {
            // The number of the window serves as the id of the entry, and comes back as such in
            // OnTalkEntrySelected.
            offered.push_back({.Id = uint32_t(entry.Window), .Label = GetMessageText(entry.Label)});
        }
    }
    return offered;
}

bool WorkService::IsNearNpc(uint32_t npc)
{
    const NPC* found = GameObjectManager::Instance().FindNPC(npc);
    return found && GetGroundDistance(*found, GetMainPlayer()) <= UsualReach;
}

void WorkService::OnTalkEntrySelected(uint32_t npc, uint32_t entry)
{
    if (const NPC* found = GameObjectManager::Instance().FindNPC(npc))
    {
        // The walk may take a while, so the id of the NPC is kept and not the pointer.
        ApproachNpc(*found, Reach, [=, this] { Begin(int32_t(entry), npc); });
    }
}

void WorkService::Open(int32_t window, uint32_t npc)
{
    // Also when the same window is opened again: its things are freed and the old visit ends
    // before a new one begins. If that cannot begin, everything stays closed.
    Close();
    if (npc != 0 && !Visit.Begin(npc))
    {
        return;
    }
    Window = window;
    BagManage::Instance().ShowBag(true);
    Listeners.Notify([](IWorkEvent& listener) { listener.OnWorkOpened(); });
}

void WorkService::Close()
{
    // Marked as closed before anything else, so that a Close from within, by the visit or a
    // listener, returns at once and nobody is told twice.
    if (std::exchange(Window, NoWindow) != NoWindow)
    {
        Visit.Finish();
        Clear();
        Listeners.Notify([](IWorkEvent& listener) { listener.OnWorkOpened(); });
    }
}

bool WorkService::Refuse(const char* key, const Thing*) const
{
    if (*key)
    {
        const auto [thing, count] = GetMaterial();
        // The count shows from two on: three of them add " ×3" to the name, while one adds
        // nothing.
        TellPlayer(key, {{u"{%Thing}", ThingAttributeManager::Instance().GetThingName(thing) +
                                           (count > 1 ? Format(u" ×%u", count) : u"")}});
    }
    return false;
}

bool WorkService::Put(const ThingPlace& place, int32_t slot)
{
    const Thing* thing = FindThing(place);
    // These cases are turned down without a text; the last is the thing that already lies in this
    // very slot.
    if (!thing || !IsBag(place.Container) || Window == NoWindow || thing == GetThing(slot))
    {
        return false;
    }
    const char* why = thing->IsLocked() ? GetLockedText() : Check(*thing, slot);
    if (why)
    {
        return Refuse(why, thing);
    }
    Take(slot); // and what was put in for it
    // With the slot empty, those that have it as their base lose their things too, before the new
    // piece comes in.
    DropWhatHasLeft();
    Hold(slot, {&place, 1});
    if (Window == NoWindow) // whoever has heard of the lock has closed it
    {
        Take(slot);
        return false;
    }
    OnPut(slot);
    TellChanged();
    return true;
}

void WorkService::Offer(const ThingPlace& place, std::span<const int32_t> slots)
{
    const Thing* thing = FindThing(place);
    if (!thing || slots.empty())
    {
        return;
    }
    const auto isEmpty = [this](int32_t slot) { return !GetThing(slot); };
    const auto takesIt = [&](int32_t slot) { return !Check(*thing, slot); };
    // Three searches, each only when the one before found nothing: empty and fitting, then
    // fitting, then empty. With slot 0 filled and slot 1 empty, a thing that fits both goes to 1;
    // one that fits only 0 replaces what is there.
    auto slot = std::ranges::find_if(slots, [&](int32_t each) { return isEmpty(each) && takesIt(each); });
    slot = slot != slots.end() ? slot : std::ranges::find_if(slots, takesIt);
    slot = slot != slots.end() ? slot : std::ranges::find_if(slots, isEmpty); // which says why not
    // Put checks once more, and that is where the player gets the reason for a refusal.
    Put(place, slot != slots.end() ? *slot : slots.front());
}

void WorkService::Hold(int32_t slot, std::span<const ThingPlace> places)
{
    std::vector<ThingLock> locks;
    for (const ThingPlace& place : places)
    {
        locks.emplace_back(place, Lock);
    }
    // After the swap the old locks are in the local vector, and end with it only when the new ones
    // are in place.
    std::swap(Slots[slot], locks);
}

// The slot is empty before its things are free: a listener may put something in.
bool WorkService::Take(int32_t slot)
{
    return !Slots.extract(slot).empty();
}

void WorkService::Remove(int32_t slot)
{
    if (Take(slot))
    {
        DropWhatHasLeft();
        TellChanged();
    }
}

std::vector<ThingPlace> WorkService::GetPlaces(int32_t slot) const
{
    std::vector<ThingPlace> places;
    if (const std::vector<ThingLock>* locks = FindMapValue(Slots, slot))
    {
        for (const ThingLock& lock : *locks)
        {
            if (const std::optional<ThingPlace> place = lock.GetPlace())
            {
                places.push_back(*place);
            }
        }
    }
    return places;
}

const Thing* WorkService::GetThing(int32_t slot) const
{
    const std::vector<ThingPlace> places = GetPlaces(slot);
    return places.empty() ? nullptr : FindThing(places.front());
}

const Item* WorkService::GetItem(int32_t slot) const
{
    const Thing* thing = GetThing(slot);
    return thing ? thing->AsItem() : nullptr;
}

const Equipment* WorkService::GetPiece(int32_t slot) const
{
    const Thing* thing = GetThing(slot);
    return thing ? thing->AsEquipment() : nullptr;
}

void WorkService::OnThingsChanged()
{
    // Changes in the bags do not concern a service that holds nothing.
    if (!Slots.empty())
    {
        DropWhatHasLeft();
        TellChanged();
    }
}

// Things that are gone, and then what was put in for them.
void WorkService::DropWhatHasLeft()
{
    for (auto& [slot, locks] : Slots)
    {
        std::erase_if(locks, [](const ThingLock& lock) { return !lock; });
    }
    const auto isEmpty = [this](const auto& each)
    {
        const std::vector<ThingLock>* base = FindMapValue(Slots, GetBase(each.first));
        return each.second.empty() || !base || base->empty();
    };
    // The search starts anew after each removal, because a freed lock may let listeners change the
    // map, and an emptied base leaves others without one. If slot 1 has slot 0 as its base and 0
    // is empty, one round takes 0 and a later one takes 1.
    for (auto left = std::ranges::find_if(Slots, isEmpty); left != Slots.end();
         left = std::ranges::find_if(Slots, isEmpty))
    {
        Take(left->first);
    }
}

void WorkService::TellChanged()
{
    Listeners.Notify([](IWorkEvent& listener) { listener.OnWorkChanged(); });
}

void WorkService::BeginWaiting()
{
    // The time limit ends the waiting but leaves this count alone, so a late answer still settles
    // its request.
    ++Unanswered;
    IsAsking = true;
    TimerManager::Instance().AddTimer(this, 0, LongestAnswer, false, 0);
    TellChanged();
}

bool WorkService::Settle()
{
    // An answer that nobody asked for, or that comes after Release, changes nothing.
    if (Unanswered == 0)
    {
        return false;
    }
    --Unanswered;
    StopWaiting();
    return true;
}

void WorkService::StopWaiting()
{
    IsAsking = false;
    TimerManager::Instance().RemoveTimers(this);
    TellChanged();
}
