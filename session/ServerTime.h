#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Lib_Base/Inc/TimeTools.h"

struct TimeAnnouncement
{
    static constexpr uint16_t Identifier = 10102;
    explicit TimeAnnouncement(ByteReader& reader)
    {
        reader.Skip(8);
        Time = reader.Read<uint32_t>();
    }
    uint32_t Time; // seconds of the calendar
};

// Hears what time the server has.
class ServerTime final : public GameManager, public RecordReceiver, public Singleton<ServerTime>
{
    void SetUp() override { Receive(&ServerTime::OnTime); }
    void OnTime(const TimeAnnouncement& announcement) { TimeTools::SetServerTime(announcement.Time); }
};
