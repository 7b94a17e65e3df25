#include "core/message/NetMessage.h"

#include "Lib_Base/Inc/Log.h"

bool CheckWhole(const NetMessage& message, const ByteReader& reader)
{
    if (!reader.Ok())
    {
        LogSys("A record %u of %zu bytes is damaged", message.GetIdentifier(), message.GetData().size());
    }
    return reader.Ok();
}
