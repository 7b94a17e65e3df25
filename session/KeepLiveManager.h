#pragma once

#include "core/message/MessageBox.h"
#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/SessionRecords.h"

// Keeps the connection to the game server alive, and asks the player when he is about to leave the game or has lost the
// connection.
class KeepLiveManager final : public GameManager,
                              public RecordReceiver,
                              public IMessageBoxEvent,
                              public Singleton<KeepLiveManager>
{
public:
    void SetUp() override;
    void SlowTick() override;

    // Does nothing when the player is asked already. Without a message box the game ends at once.
    void ShowExitGameBox();

    // Milliseconds from the last request to its answer.
    uint64_t GetRoundTrip() const { return RoundTrip; }

    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void OnMessageBoxResult(const MessageBoxResult& result) override;
    void OnMessageBoxCountDown(uint32_t seconds) override;

private:
    void OnAnswer(const KeepAlive&);
    void ShowDisconnectBox();

    uint32_t TickCount = 0; // since the last request
    uint64_t SendTime = 0;
    uint64_t RoundTrip = 0;
};
