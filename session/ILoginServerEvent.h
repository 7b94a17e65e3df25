#pragma once

#include "Lib_Base/Inc/Register.h"

#include <cstdint>

// What happens on the way from the choice of a server to the game server.
class ILoginServerEvent : public virtual ListenerBase
{
public:
    virtual void ServerListChanged(uint8_t /*group*/) {}
    virtual void QuestGameServerInfo() {} // the choice is sent
    virtual void GameServerInfoReceived() {}
    virtual void LoginingServer() {} // the way to the game server begins

    virtual void LineFull(uint8_t /*group*/) {}
    virtual void KickGamePlayer() {}   // the account is in the game already: ForceLogin() puts an end to that
    virtual void ContinuallyLogin() {} // too many logins in a row

protected:
    ~ILoginServerEvent() = default;
};
