/*
 * Hands the time of each TimeAnnouncement on to TimeTools and keeps no copy itself. Nothing
 * arrives before SetUp has registered the handler.
 */
#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "records/SessionRecords.h"

// Hears what time the server has.
class ServerTime final : public GameManager, public RecordReceiver, public Singleton<ServerTime>
{
    void SetUp() override { Receive(&ServerTime::OnTime); }
    void OnTime(const TimeAnnouncement& announcement) { TimeTools::SetServerTime(announcement.Time); }
};
