#pragma once

#include "core/message/SendRecord.h"
#include "logic/thing/ThingContainers.h"
#include "logic/world/object/GameObjectManager.h"
#include "records/ConsortiaRecords.h"

#include <vector>

// Things that founding and building use up, in the player's bag.
namespace GuildThings
{
constexpr int16_t NoSlot = ConsortiaFounding::NoSlot;
constexpr ThingPlace InBag(int16_t slot)
{
    return {ContainerType::NormalBag, slot};
}

// Stacks that nothing else holds.
std::vector<ThingPlace> Find(uint32_t item);
uint32_t Count(uint32_t item); // in all of them
// None is needed, or there is one.
bool Has(int32_t item);
// The first of them, or NoSlot.
int16_t FindSlot(int32_t item);

// The thing in that slot is held until Free(). Without one, the wish just leaves.
template <typename Wish>
void Ask(Wish wish)
{
    const int16_t slot = wish.Slot;
    if (slot == NoSlot)
    {
        SendRecord(std::move(wish));
    }
    else
    {
        ThingContainers::Instance().Ask(std::move(wish), ThingLockState::Guild, {InBag(slot)});
    }
}
// For a guild or an alliance of that name, which takes such a thing.
template <typename Founding>
void AskToFound(const std::u16string& name, uint32_t npc, int32_t item)
{
    Ask(Founding{.Founder = GetMainPlayer().GetRoleId(), .Npc = npc, .Slot = FindSlot(item), .Name = name});
}
void Free(int16_t slot);
}
