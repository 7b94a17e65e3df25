#pragma once

#include "logic/thing/Thing.h"
#include "logic/thing/ThingAttributeManager.h"

// What the numbers of a gem say: its id is 9000, a hundred for each colour, and its level.

constexpr uint32_t GetGemId(uint32_t colour, uint32_t level)
{
    return 9000 + 100 * colour + level;
}
inline uint32_t GetGemLevel(const Item& gem)
{
    return gem.GetId() % 100;
}

// Its own value says what it gives, and how much.
inline uint16_t GetGemAttributeId(const Item& gem)
{
    return uint16_t(gem.GetSpecialValue() / 10 % 10'000);
}
// Null for what is no gem.
inline const AppendAttribute* FindGemAttribute(const Item& gem)
{
    return ThingAttributeManager::Instance().FindAppendAttribute(GetGemAttributeId(gem));
}
