/*
 * Brings a connection from the search for the server's address, through its tries, to a stream of
 * records. Service() renews the frame's allowance of bytes and moves the connecting on;
 * PopPacket() takes records from the framer and reads the socket only when no whole one is left
 * there. Close() leaves the state Closed, so both ways to Lost close first and set the state
 * afterwards.
 */
#include "core/message/NetClient.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/Clock.h"
#include "platform/net/Host.h"
#include "platform/Window.h"
#include "records/SessionRecords.h"

#include <cerrno>
#include <cstring>
#include <utility>

namespace
{
constexpr int Tries = 3;

// Milliseconds. A name service whose first server is gone takes five seconds, each time.
constexpr uint32_t LongestSearch = 8000, LongestTry = 1000;

// A server that sends without end must not hold up the frame. What a record costs counts as so many bytes.
constexpr size_t ReceivedPerFrame = 1 << 20;
constexpr size_t RecordCost = 128;

// At the end of a frame, for which the game waits.
bool IsMark(const NetMessage& packet)
{
    const KeepAlive* echo = packet.As<KeepAlive>();
    return echo && echo->EndsFrame == 1;
}
}

NetClient& NetClientCreate()
{
    NetClient::Destroy();
    return NetClient::BeginAnew();
}

void NetClient::Connect(const std::string& host, uint16_t port)
{
    Close();
    Host = host;
    Port = port;
    Address = ResolveHostAddress(host);
    IsSearching = true;
    TriesLeft = Tries;
    TryEnd = Clock::Milliseconds() + LongestSearch;
    Reached = false;
    Current = State::Connecting;
}

void NetClient::GoOnConnecting()
{
    const bool waits = GameWindow::IsRepeatable();
    const bool isFound =
        Address.wait_for(std::chrono::milliseconds(waits ? LongestSearch : 0)) == std::future_status::ready;
    // True once, on the first call that finds the address: the 8000 ms for the search give way to
    // 1000 ms for the first try.
    if (isFound && std::exchange(IsSearching, false))
    {
        TryEnd = Clock::Milliseconds() + LongestTry;
    }
    const int error = isFound ? Socket.Connect(Address.get(), Port, waits ? LongestTry : 0) : EINPROGRESS;
    if (error == 0)
    {
        Current = State::Connected;
        Reached = true;
        Socket.Send(std::exchange(Unsent, {}));
        return;
    }
    // A repeatable game has already waited out the limit inside this call, so there a connection
    // still in progress counts as failed.
    if (error == EINPROGRESS && !waits && Clock::Milliseconds() < TryEnd)
    {
        return;
    }
    LogSys("No connection to %s:%d: %s", Host.c_str(), Port, strerror(error == EINPROGRESS ? ETIMEDOUT : error));
    Socket.Close();
    TryEnd = Clock::Milliseconds() + LongestTry;
    // TriesLeft goes 3, 2, 1, 0, so the third failure ends it. A search that ran out of time ends
    // it at once.
    if (--TriesLeft == 0 || IsSearching)
    {
        Close();
        Current = State::Lost;
    }
}

// Reached stays as it is, so that WasReached() still answers after a loss.
void NetClient::Close()
{
    Socket.Close();
    Unsent.clear();
    Framer = {};
    AwaitsMark = false;
    Current = State::Closed;
}

void NetClient::Service()
{
    ReceiveLeft = ReceivedPerFrame;
    if (Current == State::Connecting)
    {
        GoOnConnecting();
    }
    Socket.Flush();
    // One mark at a time: when the allowance runs out before the echo, the next frame goes on
    // waiting for the same one.
    if (Current == State::Connected && !AwaitsMark && GameWindow::IsRepeatable())
    {
        Send(WriteRecord(KeepAlive{.EndsFrame = 1}));
        AwaitsMark = true;
    }
}

std::optional<NetMessage> NetClient::PopPacket()
{
    while (Current == State::Connected)
    {
        if (std::optional<NetMessage> packet = Framer.Pop())
        {
            // Stops at 0, since an unsigned value would wrap. Records already in the framer are
            // still given out then; only the socket is left alone.
            ReceiveLeft -= std::min(ReceiveLeft, RecordCost);
            if (AwaitsMark && IsMark(*packet))
            {
                AwaitsMark = false;
                break;
            }
            return packet;
        }
        if (!Receive())
        {
            break;
        }
    }
    return {};
}

// False when nothing came.
bool NetClient::Receive()
{
    if (ReceiveLeft == 0)
    {
        return false;
    }
    // Asked after Pop() gave nothing, so the whole records before the bad size are already taken.
    if (Framer.IsBroken())
    {
        Lose("a record of impossible size");
        return false;
    }
    if (AwaitsMark)
    {
        Socket.AwaitBytes();
    }
    std::span<std::byte> room = Framer.GetRoom();
    std::optional<size_t> count = Socket.Receive(room.first(std::min(room.size(), ReceiveLeft)));
    if (!count)
    {
        Lose(Framer.GetRest() == 0 ? "the server has closed it" : "it ended in the middle of a record");
        return false;
    }
    Framer.Received(*count);
    ReceiveLeft -= *count;
    return *count != 0;
}

void NetClient::Lose(const char* reason)
{
    LogSys("The connection to %s:%d is lost: %s", Host.c_str(), Port, reason);
    Close();
    Current = State::Lost;
}

void NetClient::Send(std::span<const std::byte> record)
{
    if (Current == State::Connecting)
    {
        Unsent.insert(Unsent.end(), record.begin(), record.end());
    }
    else if (Current == State::Connected)
    {
        Socket.Send(record);
    }
}
