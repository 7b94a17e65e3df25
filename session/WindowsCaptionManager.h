#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/LoginRecords.h"
#include "records/WorldRecords.h"

// Writes the chosen server and line into the title of the game's window.
class WindowsCaptionManager final : public GameManager, public RecordReceiver, public Singleton<WindowsCaptionManager>
{
    void SetUp() override;
    void OnRoles(const RoleList&) { ShowPlace(); }
    void OnLineEntry(const LineEntry&) { ShowPlace(); }
    void ShowPlace();
};
