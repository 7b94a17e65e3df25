#include "logic/guild/GuildThings.h"

#include "core/message/SendRecord.h"
#include "logic/bag/BagManage.h"
#include "logic/guild/Consortia.h"
#include "logic/guild/ConsortiaConfig.h"
#include "logic/world/object/GameObjectManager.h"

namespace
{
constexpr int16_t NoSlot = -1;

constexpr ThingPlace InBag(int16_t slot)
{
    return {ContainerType::NormalBag, slot};
}
}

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
    const std::vector<ThingPlace> places =
        item == ConsortiaConfig::NoItem ? std::vector<ThingPlace>() : Find(uint32_t(item));
    return places.empty() ? NoSlot : int16_t(places[0].Slot);
}

void GuildThings::Ask(MessageRecord wish, int16_t slot)
{
    if (slot == NoSlot)
    {
        SendRecord(std::move(wish));
    }
    else
    {
        ThingContainers::Instance().Ask(std::move(wish), ThingLockState::Guild, {InBag(slot)});
    }
}

void GuildThings::AskToFound(uint16_t identifier, const std::u16string& name, uint32_t npc, int32_t item)
{
    const int16_t slot = FindSlot(item);
    MessageRecord record(identifier);
    record.Write(GetMainPlayer().GetRoleId());
    record.Write(npc);
    record.Write(slot);
    record.WriteZeros(2);
    record.WriteText16(name, Consortia::NameUnits);
    Ask(std::move(record), slot);
}

void GuildThings::Free(int16_t slot)
{
    ThingContainers::Instance().Free(InBag(slot), ThingLockState::Guild);
}
