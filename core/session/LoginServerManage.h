#pragma once

#include "core/message/MessageObserver.h"
#include "core/session/ILoginServerEvent.h"
#include "core/session/ServerLine.h"
#include "Lib_Base/Inc/Register.h"
#include "Lib_Base/Inc/Singleton.h"

#include <array>
#include <map>
#include <optional>
#include <string>

struct ServerGroupRecord
{
    std::u16string Name;
    uint16_t Field; // goes back to the login server with the choice
    bool IsLastLogin;
    uint8_t Preference; // 0 for none
    std::vector<ServerLine> Lines;
};

// The choice of server and line, and the way to the game server that the login server names for it.
class LoginServerManage final : public MessageObserver, public Singleton<LoginServerManage>
{
public:
    void SetUp();
    void Release();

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

    // A new login brings them as they are then.
    void ForgetServers() { Groups.clear(); }

    // Ends the connection, whichever it is.
    void ReturnToLogo();

    // What proves to a game server who comes, as the login server gave it: 64 units of text and 25 bytes.
    std::span<const std::byte> GetGameAccount() const { return std::span(Answer).subspan(72, 128); }
    std::span<const std::byte> GetTicket() const { return std::span(Answer).subspan(36, 25); }

    void Update(const NetMessage& message) override;

private:
    void OnGroup(const NetMessage& message);
    void OnGameServer(const NetMessage& message);
    void OnLineFull(uint8_t group, uint8_t line);
    void EnterGameServer();

    std::map<uint8_t, ServerGroupRecord> Groups;
    std::array<std::byte, 200> Answer{}; // the last record that named a game server
    Register<ILoginServerEvent> Listeners;
};
