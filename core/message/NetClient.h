#pragma once

#include "core/message/RecordFramer.h"
#include "Lib_Base/Inc/Singleton.h"
#include "platform/net/TcpSocket.h"

#include <future>
#include <string>

// The game's one connection, to the login server first and to a game server later. Logic thread only.
//
// Every frame: Service(), then, as long as GetState() is not Lost, PopPacket() until it gives nothing. A packet's
// handler may close, reconnect or replace the client: ask for Instance() anew after each.
//
// In a game that is repeatable, each frame waits for the connection, or for the server's answers to all that was sent
// before it, and leaves what follows to the next one: so they come in the same frames in every run.
class NetClient : public Singleton<NetClient>
{
public:
    enum class State
    {
        Closed, // never wanted, or closed by the game
        Connecting,
        Connected,
        Lost // it failed or has ended, and every record that came before is taken
    };

    // Begins a connection in place of an earlier one, and never waits: Service() goes on with it. A server that cannot
    // be reached is Lost after three tries, each of which takes a second at most, and one whose address is not found
    // after eight seconds.
    void Connect(const std::string& host, uint16_t port);

    // Drops what was received and not taken yet.
    void Close();

    void Service();
    State GetState() const { return Current; }
    // Tells a connection that has ended from one that never came about.
    bool WasReached() const { return Reached; }
    std::optional<NetMessage> PopPacket();

    // Never waits: what the network does not take at once follows in the next frames, and what is sent while it
    // connects once it has. Nothing happens without a connection.
    void Send(std::span<const std::byte> record);

private:
    friend Singleton<NetClient>;
    NetClient() = default;
    ~NetClient() = default;

    void GoOnConnecting();
    bool Receive();
    void Lose(const char* reason);

    std::string Host;
    uint16_t Port = 0;
    std::shared_future<std::string> Address;
    bool IsSearching = false; // for it
    int TriesLeft = 0;
    uint64_t TryEnd = 0;
    std::vector<std::byte> Unsent; // until it is connected
    bool Reached = false;
    TcpSocket Socket;
    RecordFramer Framer;
    size_t ReceiveLeft = 0;  // in this frame
    bool AwaitsMark = false; // the frame ends with it
    State Current = State::Closed;
};

// A new client in place of an earlier one, whose connection ends.
NetClient& NetClientCreate();
