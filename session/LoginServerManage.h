#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/LoginRecords.h"
#include "session/ILoginServerEvent.h"
#include "session/ModResourceLoadManager.h"

#include <map>
#include <optional>

// The choice of server and line, and the way to the game server that the login server names for it.
class LoginServerManage final : public GameManager, public RecordReceiver, public Singleton<LoginServerManage>
{
public:
    void SetUp() override;
    void Release() override;

    void AddListener(ILoginServerEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(ILoginServerEvent* listener) { Listeners.Remove(listener); }

    const std::map<uint8_t, ServerGroupRecord>& GetServerMap() const { return Groups; }
    const ServerGroupRecord* GetGroup(uint8_t group) const;
    // Where the player was last time; nothing when he comes for the first time.
    std::optional<uint8_t> GetLastLoginServer() const;
    // Where the login server would like to see him, if anywhere.
    std::optional<uint8_t> GetPreferredServer() const;
    // The best state that one of its lines has.
    LineState GetGroupState(uint8_t group) const;
    LineState GetLineState(uint8_t group, uint8_t line) const;
    uint8_t GetMaxLineId(uint8_t group) const;
    // The first normal line, else the first busy one; 0 when none is open.
    uint8_t GetPreferredLine(uint8_t group) const;

    // False when the line is not open.
    bool SelectLine(uint8_t group, uint8_t line);

    // Repeats the last choice, and ends the game that the account is in.
    void ForceLogin();

    // False from its answer to a choice until the next one: a login server that hangs up then has done its work.
    bool NeedsServer() const { return !IsAnswered; }

    // A new login brings them as they are then.
    void ForgetServers() { Groups.clear(); }

    // Ends the connection, whichever it is.
    void ReturnToLogo();
    // The same, but the player reads why before he is back at the login.
    void GiveUp(std::string_view textKey);

private:
    void OnGroup(const ServerGroupRecord& group);
    void OnGameServer(const GameServerAnswer& answer);
    void OnLineFull(uint8_t group, uint8_t line);
    void EnterGameServer(const GameServerAnswer& answer);

    std::map<uint8_t, ServerGroupRecord> Groups;
    GameServerAnswer LastAnswer;
    bool IsAnswered = false; // the last choice of a line
    Register<ILoginServerEvent> Listeners;
    ModResourceLoadManager ResourceLoader;
};
