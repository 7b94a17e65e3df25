#pragma once

#include "core/message/RecordFramer.h"
#include "Lib_Base/Inc/Singleton.h"
#include "platform/net/TcpSocket.h"

#include <string>

// The game's one connection, to the login server first and to a game server later. Logic thread only.
//
// Every frame: Service(), then, as long as GetState() is not Lost, PopPacket() until it gives nothing. A packet's
// handler may close, reconnect or replace the client: ask for Instance() anew after each.
//
// In a game that is repeatable, each frame waits for the server's answers to all that was sent before it, and leaves
// what follows to the next one: so they come in the same frames in every run.
class NetClient : public Singleton<NetClient>
{
public:
    enum class State
    {
        Closed, // never wanted, or closed by the game
        Connected,
        Lost // it failed or has ended, and every record that came before is taken
    };

    // An IPv4 address as dotted text; takes effect with the next Connect().
    void SetServer(const std::string& address, uint16_t port);

    // In place of an earlier connection. Waits one second at most, so that three tries in a row take three.
    bool Connect();

    // Drops what was received and not taken yet.
    void Close();

    void Service();
    State GetState() const { return Current; }
    std::optional<NetMessage> PopPacket();

    // Never waits: what the network does not take at once follows in the next frames. Nothing happens without a
    // connection.
    void Send(std::span<const std::byte> record);

private:
    friend Singleton<NetClient>;
    NetClient() = default;
    ~NetClient() = default;

    bool Receive();
    void Lose(const char* reason);

    std::string Address;
    uint16_t Port = 0;
    TcpSocket Socket;
    RecordFramer Framer;
    size_t ReceiveLeft = 0;  // in this frame
    bool AwaitsMark = false; // the frame ends with it
    State Current = State::Closed;
};

// A new client in place of an earlier one, whose connection ends.
NetClient& NetClientCreate();
