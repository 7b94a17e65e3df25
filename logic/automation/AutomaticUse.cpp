/*
 * Uses the first unlocked thing of an id that the bags hold, and after each attempt waits before
 * the next.
 */
#include "logic/automation/AutomaticUse.h"

#include "logic/bag/BagManage.h"
#include "logic/bag/UseItemManager.h"

bool AutomaticUse::Use(uint32_t thing)
{
    constexpr int32_t untilAnswer = 1000, afterRefusal = 10'000; // whoever forbids it tells him each time
    UseItemManager& items = UseItemManager::Instance();
    const std::vector<ThingPlace> places = BagManage::Instance().FindThings(thing);
    // A refusal that the check foresees ends here and starts no pause.
    if (!Pause.IsTimeUp() || places.empty() || items.CheckCanUse(places.front()) != ItemUse::Sent)
    {
        return false;
    }
    const bool isSent = items.UseItem(places.front()) == ItemUse::Sent;
    Pause.Start(isSent ? untilAnswer : afterRefusal);
    return isSent;
}
