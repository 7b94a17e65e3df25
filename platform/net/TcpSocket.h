#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

// A TCP connection that never makes its thread wait, but for Connect().
class TcpSocket
{
public:
    TcpSocket() = default;
    ~TcpSocket() { Close(); }
    TcpSocket(const TcpSocket&) = delete;
    TcpSocket& operator=(const TcpSocket&) = delete;

    // An IPv4 address as dotted text. Gives up after that time.
    bool Connect(const std::string& address, uint16_t port, uint32_t milliseconds);
    void Close();

    // Keeps what the network does not take at once; Flush() tries again.
    void Send(std::span<const std::byte> bytes);
    void Flush();

    enum class Result
    {
        Received,
        NothingYet,
        Ended // by the other side or by a failure; all that came before was received
    };
    Result Receive(std::span<std::byte> room, size_t& count);

private:
    int Handle = -1;
    std::vector<std::byte> Unsent;
};
