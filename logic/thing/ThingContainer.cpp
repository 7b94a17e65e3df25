/*
 * Keeps things in numbered slots and moves their ownership in and out. Changes reach each slot
 * that exists, open or not, while the count of free slots looks only at the open ones, so the
 * array can hold things before their slots are opened.
 */
#include "logic/thing/ThingContainer.h"

#include <algorithm>

int32_t ThingContainer::GetFreeSlotCount() const
{
    return int32_t(std::count(Slots.begin(), Slots.begin() + SlotCount, nullptr));
}

bool ThingContainer::Takes(const Thing& thing) const
{
    switch (Type)
    {
    case ContainerType::NormalBag:
    case ContainerType::QuestBag: return thing.GetAttributes().BagFlag == Type;
    case ContainerType::Worn: return thing.AsEquipment() != nullptr;
    default: return true;
    }
}

bool ThingContainer::PutThing(int32_t slot, std::unique_ptr<Thing>& thing)
{
    // The tests run from left to right, so the slot is indexed only once it is known to exist.
    const bool fits = thing && Exists(slot) && !Slots[size_t(slot)] && Takes(*thing);
    if (fits)
    {
        Slots[size_t(slot)] = std::move(thing);
    }
    return fits;
}

std::unique_ptr<Thing> ThingContainer::RemoveThing(int32_t slot)
{
    return Exists(slot) ? std::move(Slots[size_t(slot)]) : nullptr;
}

bool ThingContainer::SwapThings(int32_t from, int32_t to)
{
    const bool canSwap = FindThing(from) && Exists(to);
    if (canSwap)
    {
        std::swap(Slots[size_t(from)], Slots[size_t(to)]);
    }
    return canSwap;
}

bool ThingContainer::SetSlotCount(int32_t count)
{
    const bool isPossible = count >= 0 && count <= GetMaxSlots();
    if (isPossible)
    {
        SlotCount = count;
    }
    return isPossible;
}
