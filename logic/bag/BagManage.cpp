/*
 * Finds, counts and uses what lies in the two bags, and reports changed amounts to listeners.
 * RequestUse offers a use to the listeners first; if none takes it, UseThing passes items to
 * UseItemManager and equipment to EquipManage. SetUp registers with ThingContainers, whose changes
 * reach OnThingsChanged, where a fresh count is compared with the last one.
 */
#include "logic/bag/BagManage.h"

#include "logic/bag/EquipManage.h"
#include "logic/bag/UseItemManager.h"

#include <algorithm>

namespace
{
constexpr ContainerType Bags[] = {ContainerType::NormalBag, ContainerType::QuestBag};

template <typename Call>
void ForEachThing(Call call)
{
    std::ranges::for_each(Bags, [&](ContainerType bag) { ThingContainers::Instance().Get(bag).ForEachThing(call); });
}
}

void BagManage::SetUp()
{
    ThingContainers::Instance().AddListener(this);
}

std::vector<ThingPlace> BagManage::FindThings(uint32_t thing, bool alsoLocked) const
{
    std::vector<ThingPlace> found;
    ForEachThing(
        [&](const ThingPlace& place, const Thing& each)
        {
            if (each.GetId() == thing && (alsoLocked || !each.IsLocked()))
            {
                found.push_back(place);
            }
        });
    return found;
}

uint32_t BagManage::CountThings(uint32_t thing, bool alsoLocked) const
{
    uint32_t count = 0;
    ForEachThing(
        [&](const ThingPlace&, const Thing& each)
        {
            const bool counts = each.GetId() == thing && (alsoLocked || !each.IsLocked());
            count += counts ? each.GetCount() : 0;
        });
    return count;
}

bool BagManage::HasRoomFor(const Thing& thing, uint32_t count) const
{
    const ContainerType type = thing.GetAttributes().BagFlag;
    uint64_t room = 0;
    // For a thing that belongs in neither bag the room stays 0, so only a count of 0 would fit.
    if (IsBag(type))
    {
        // Free slots take whole stacks, and matching stacks take what they lack. With stacks of
        // 20, two free slots and a stack of 15 give 40 + 5 = 45. FindThings leaves out locked
        // stacks, so their space does not count.
        room = uint64_t(ThingContainers::Instance().Get(type).GetFreeSlotCount()) * thing.GetMaxStack();
        for (const ThingPlace& place : FindThings(thing.GetId()))
        {
            const Thing& other = *FindThing(place);
            const bool joins = place.Container == type && IsSameItemStack(thing, other);
            // The minimum keeps the unsigned subtraction from wrapping around if a stack holds
            // more than its limit.
            room += joins ? other.GetMaxStack() - std::min(other.GetCount(), other.GetMaxStack()) : 0;
        }
    }
    return room >= count;
}

void BagManage::ShowBag(bool isShown)
{
    Listeners.Notify([=](IBagEvent& listener) { listener.OnBagWanted(isShown); });
}

void BagManage::NotifyPicked(const ThingPlace& place)
{
    Listeners.NotifyUntil([&](IBagEvent& listener) { return listener.OnPicked(place); });
}

ThingResult BagManage::RequestUse(const ThingPlace& place)
{
    const bool isTaken = Listeners.NotifyUntil([&](IBagEvent& listener) { return listener.OnUseWanted(place); });
    return isTaken ? ThingResult::Sent : UseThing(place);
}

ThingResult BagManage::UseThing(const ThingPlace& place)
{
    const Thing* thing = FindThing(place);
    if (!thing || !IsBag(place.Container))
    {
        return ThingResult::Impossible;
    }
    if (thing->AsItem())
    {
        return UseItemManager::Instance().UseItem(place) == ItemUse::Sent ? ThingResult::Sent : ThingResult::UseRefused;
    }
    EquipManage::ShowEquipError(EquipManage::Instance().Equip(place));
    return ThingResult::Sent;
}

ThingResult BagManage::UseThingById(uint32_t thing)
{
    const std::vector<ThingPlace> places = FindThings(thing);
    return places.empty() ? ThingResult::NoSuchThing : UseThing(places.front());
}

// Listeners hear of each amount once, however many slots have changed.
void BagManage::OnThingsChanged()
{
    // Old amounts are subtracted and new ones added: 5 before and 3 + 4 now make 2. A thing that
    // only moved ends at 0, and one that is gone keeps a negative sum.
    std::map<uint32_t, int64_t> changes;
    for (const auto& [thing, count] : std::exchange(Amounts, {}))
    {
        changes[thing] -= count;
    }
    ForEachThing(
        [&](const ThingPlace&, const Thing& thing)
        {
            Amounts[thing.GetId()] += thing.GetCount();
            changes[thing.GetId()] += thing.GetCount();
        });
    // Amounts is complete before anybody is called, and the loop runs over a local map, so a
    // listener that causes another change does not disturb it.
    for (const auto& [thing, change] : changes)
    {
        if (change != 0)
        {
            Listeners.Notify([id = thing](IBagEvent& listener) { listener.OnAmountChanged(id); });
        }
    }
}
