/*
 * Counts damaged records by identifier while the program runs, and logs the 1st, 10th, 100th and
 * so on.
 */
#include "records/ReportDamaged.h"

#include "Lib_Base/Inc/Log.h"

#include <cinttypes>
#include <map>

void ReportDamaged(ByteReader record)
{
    struct Count
    {
        uint64_t Arrived = 0, Next = 1;
    };
    static std::map<uint16_t, Count> counts;
    // The reader is a copy, so the caller keeps his position.
    record.Seek(0);
    const size_t size = record.Left();
    record.Skip(2);
    const auto identifier = record.Read<uint16_t>();
    Count& count = counts[identifier];
    if (++count.Arrived == count.Next)
    {
        count.Next *= 10;
        LogSys("A record %u of %zu bytes is damaged; %" PRIu64 " until now", identifier, size, count.Arrived);
    }
}
