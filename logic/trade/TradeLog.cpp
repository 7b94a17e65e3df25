/*
 * Numbers and dates each record of a trade and keeps the latest hundred.
 */
#include "logic/trade/TradeLog.h"

#include "Lib_Base/Inc/TimeTools.h"

void TradeLog::Note(TradeLogRecord record)
{
    constexpr size_t most = 100;
    // Counts on from the last record, not from the size, which stops growing at 100.
    record.Number = Records.empty() ? 0 : Records.back().Number + 1;
    record.Time = TimeTools::GetServerTime();
    Records.push_back(std::move(record));
    if (Records.size() > most)
    {
        Records.pop_front();
    }
}
