#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/LoginRecords.h"
#include "session/ILoginServerEvent.h"

// Goes into the world for a player who is not there, with the first open line and the first role, and ends the game
// when that fails. Only when the host asks for it with the start-up parameter "autoenter".
class AutomaticEntry final : public GameManager,
                             public RecordReceiver,
                             public ILoginServerEvent,
                             public Singleton<AutomaticEntry>
{
public:
    // With each state on the way.
    void SetUp() override;
    void Release() override;
    // Looks whether the server is still there, as it has to be on the whole way.
    void Update() override;

    void ServerListChanged(uint8_t group) override;
    void LineFull(uint8_t group) override;
    void KickGamePlayer() override { GiveUp("the account is in the game already"); }
    void ContinuallyLogin() override { GiveUp("too many logins"); }

private:
    void OnRoles(const RoleList& list);
    void OnAnswer(const RoleAnswer& answer);
    bool ChooseLine(); // false when none is open
    void GiveUp(const char* reason);

    bool UnderWay = false; // until the world is entered or the game ends
    bool IsLineChosen = false;
};
