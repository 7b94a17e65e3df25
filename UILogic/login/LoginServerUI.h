#pragma once

#include "core/message/MessageBox.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "session/ILoginServerEvent.h"
#include "UILogic/window/ListChoiceUI.h"

// The servers, of which the player chooses one and then a line. Tells him how he comes there, or why not.
class LoginServerUI final : public GameManager,
                            public ListChoiceUI,
                            public ILoginServerEvent,
                            public IMessageBoxEvent,
                            public Singleton<LoginServerUI>
{
public:
    void SetUp() override;

    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

    void ServerListChanged(uint8_t) override { RefreshLater(); }
    void QuestGameServerInfo() override;
    void LoginingServer() override;
    void LineFull(uint8_t group) override;
    void KickGamePlayer() override;
    void ContinuallyLogin() override;

    void OnMessageBoxResult(const MessageBoxResult& result) override;

private:
    void Refresh() override;
    void OnChosen(int32_t id) override { ShowLinesOf(uint8_t(id)); }
    void OnReturn() override;

    void ShowServers();
    void ShowLinesOf(uint8_t group);
    void ChooseLine(uint8_t line);
    void Ask(uint32_t box, const char* textKey);
    void Wait(uint32_t box, const char* textKey, uint32_t seconds);
    void EndOtherGame();

    int32_t Offered = -1; // the server that the list has chosen by itself; -1 for none
    uint8_t Group = 0;    // whose lines the player sees
    uint8_t Line = 0;     // the last choice
};
