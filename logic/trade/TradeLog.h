#pragma once

#include "logic/thing/Thing.h"
#include "records/PetRecord.h"

#include <deque>

enum class TradeSide : size_t
{
    Own,
    Other
};

// What has happened in a trade.
struct TradeLogRecord
{
    enum class Kind
    {
        Added,
        Removed,
        Money,
        Locked,
        Confirmed
    };
    TradeSide Side;
    Kind What;
    size_t Slot = 0;
    std::shared_ptr<const Thing> Copy{}; // as it was then
    std::shared_ptr<const PetRecord> Pet{};
    uint32_t Amount = 0;
    uint32_t Number = 0; // in this trade
    int64_t Time = 0;
};

// All of that, or the latest: somebody may put the same thing in and out all day.
class TradeLog
{
public:
    void Note(TradeLogRecord record);
    void Clear() { Records.clear(); }
    const std::deque<TradeLogRecord>& GetRecords() const { return Records; } // the latest at the end

private:
    std::deque<TradeLogRecord> Records;
};

// What has become of an offer.
enum class OfferChange
{
    None,
    Made,
    Wrong // the player would give what he does not see
};
