#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/ActivityRecords.h"

// Some countries want their players to rest. The server says when, and takes what they win; here they are told.
class AddictionSystem final : public GameManager, public RecordReceiver, public Singleton<AddictionSystem>
{
public:
    void SetUp() override;

    PlayStage GetPlayInfo() const { return Stage; }
    // The gain, less what a tired player loses of it.
    uint32_t Reduce(uint32_t gain) const;

private:
    void OnNotice(const PlayTimeNotice& notice);

    PlayStage Stage = PlayStage::Unknown;
};
