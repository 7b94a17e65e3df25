#include "core/message/NetMessage.h"

#include "Lib_Base/Inc/Log.h"

#include <cinttypes>
#include <map>

// A server may send them without end: the first of each identifier has a line, then the tenth, the hundredth …
static void ReportDamaged(const NetMessage& message)
{
    struct Count
    {
        uint64_t Arrived = 0, Next = 1;
    };
    static std::map<uint16_t, Count> counts;
    Count& count = counts[message.GetIdentifier()];
    if (++count.Arrived == count.Next)
    {
        count.Next *= 10;
        LogSys("A record %u of %zu bytes is damaged; %" PRIu64 " until now", message.GetIdentifier(),
               message.GetData().size(), count.Arrived);
    }
}

bool CheckWhole(const NetMessage& message, const ByteReader& reader)
{
    if (!reader.Ok())
    {
        ReportDamaged(message);
    }
    return reader.Ok();
}
