#pragma once

#include "core/message/MessageObserver.h"
#include "core/session/ILoginServerEvent.h"
#include "Lib_Base/Inc/Singleton.h"

// Takes the first open line and the first role for a player who is not there. Only when the host asks for it with the
// start-up parameter "autoenter".
class AutomaticChoice final : public MessageObserver, public ILoginServerEvent, public Singleton<AutomaticChoice>
{
public:
    void SetUp();
    void Release();

    void ServerListChanged(uint8_t group) override;
    void LineFull(uint8_t group) override;

    void Update(const NetMessage& message) override;

private:
    bool IsLineChosen = false;
};
