#pragma once

#include "logic/thing/ThingContainers.h"
#include "logic/trade/TradeLog.h"
#include "records/TradeRecords.h"

// The things that both offer in a trade. Those of the player are held from his wish to offer them until he has them
// back. TradeManager knows when something may change.
class OfferedThings
{
public:
    static constexpr int32_t SlotCount = 5;

    const Thing* Get(TradeSide side, int32_t slot) const; // null for an empty slot
    int32_t FindFreeSlot() const;                         // -1 without any
    bool IsWaiting() const;                               // for an answer of the server

    // These two ask the server, and are false when there is nothing to ask.
    bool Put(const ThingPlace& place, int32_t slot);
    bool Remove(int32_t slot);
    OfferChange Settle(const TradeThingAnswer& answer, TradeLog& log);
    OfferChange Settle(const TradeRemovalAnswer& answer, bool canChange, TradeLog& log);
    // What lies in the bag can still change: somebody uses it up, or finds more of it. As the trade is carried out, it
    // leaves.
    OfferChange Review(bool canChange, bool mayLeave);

    // Whether the other one has had something else there, or nothing.
    bool IsNew(size_t slot, const Thing* thing) const;
    void SetOther(size_t slot, std::shared_ptr<const Thing> thing, TradeLog& log);

    // The player reads what he has lost, and what he has got for it.
    void TellResult() const;

private:
    struct OwnSlot
    {
        ThingLock Asked, Offered;
        ThingRecord Shown{}; // what is offered
        bool IsLeaving = false;
    };
    std::array<OwnSlot, SlotCount> OwnSlots;
    std::array<std::shared_ptr<const Thing>, SlotCount> OtherThings;
};
