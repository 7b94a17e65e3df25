#pragma once

#include "core/message/MessageRecord.h"
#include "logic/thing/ThingPlace.h"

#include <vector>

// Things that founding and building use up, in the player's bag.
namespace GuildThings
{
// Stacks that nothing else holds.
std::vector<ThingPlace> Find(uint32_t item);
uint32_t Count(uint32_t item); // in all of them
// None is needed, or there is one.
bool Has(int32_t item);
// The first of them, for the record; none at all is -1.
int16_t FindSlot(int32_t item);

// The thing in that slot is held until Free(). Without one, the wish just leaves.
void Ask(MessageRecord wish, int16_t slot);
// For a guild or an alliance of that name, which takes such a thing.
void AskToFound(uint16_t identifier, const std::u16string& name, uint32_t npc, int32_t item);
void Free(int16_t slot);
}
