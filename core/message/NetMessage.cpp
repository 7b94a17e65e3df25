/*
 * Reports a record whose reader ran past its end.
 */
#include "core/message/NetMessage.h"

#include "records/ReportDamaged.h"

bool CheckWhole(const NetMessage& message, const ByteReader& reader)
{
    if (!reader.Ok())
    {
        ReportDamaged(message.GetReader(0));
    }
    return reader.Ok();
}
