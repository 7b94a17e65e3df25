/*
 * Takes the 32-bit time at byte 8 of record 10102 and hands it to TimeTools, unless the check
 * finds the record damaged.
 */
#include "core/session/ServerTime.h"

#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/TimeTools.h"

namespace
{
constexpr uint16_t TimeAnnouncement = 10102;
}

void ServerTime::SetUp()
{
    MessageSubject::Instance().Attach(TimeAnnouncement, this);
}

void ServerTime::Release()
{
    MessageSubject::Instance().DetachAll(this);
}

void ServerTime::Update(const NetMessage& message)
{
    ByteReader reader = message.GetReader(8);
    auto time = reader.Read<uint32_t>();
    if (CheckWhole(message, reader))
    {
        TimeTools::SetServerTime(time);
    }
}
