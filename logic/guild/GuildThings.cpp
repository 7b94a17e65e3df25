/*
 * Finds the things that guild matters take, in the normal bag alone. Find drops places in other
 * containers, and Count and FindSlot build on it.
 */
#include "logic/guild/GuildThings.h"

#include "logic/bag/BagManage.h"
#include "logic/guild/ConsortiaConfig.h"

std::vector<ThingPlace> GuildThings::Find(uint32_t item)
{
    std::vector<ThingPlace> places = BagManage::Instance().FindThings(item);
    std::erase_if(places, [](const ThingPlace& place) { return place.Container != ContainerType::NormalBag; });
    return places;
}

uint32_t GuildThings::Count(uint32_t item)
{
    uint32_t count = 0;
    for (const ThingPlace& place : Find(item))
    {
        // The places come fresh from Find, so there is a thing at each.
        count += FindThing(place)->GetCount();
    }
    return count;
}

bool GuildThings::Has(int32_t item)
{
    return item == ConsortiaConfig::NoItem || FindSlot(item) != NoSlot;
}

int16_t GuildThings::FindSlot(int32_t item)
{
    // NoItem has no slot either, though Has says yes to it: nothing is needed then.
    const std::vector<ThingPlace> places =
        item == ConsortiaConfig::NoItem ? std::vector<ThingPlace>() : Find(uint32_t(item));
    return places.empty() ? NoSlot : int16_t(places[0].Slot);
}

void GuildThings::Free(int16_t slot)
{
    ThingContainers::Instance().Free(InBag(slot), ThingLockState::Guild);
}
